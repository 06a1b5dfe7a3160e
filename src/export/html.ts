const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

/** The one escape for text that goes into an exported page, whoever wrote it. */
export const escapeExportHtml = (text: string) => text.replace(/[&<>"']/gu, (character) => ENTITIES[character]);

/** The fonts that exported pages ask for before the system's own. */
export const EXPORT_FONTS = "'Noto Sans CJK SC', 'Microsoft YaHei', sans-serif";

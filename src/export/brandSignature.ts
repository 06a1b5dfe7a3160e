/*
 * Keeps the user's choice of where the app's name stands on an export, and writes that name into
 * HTML. A stored value is normalized to a known placement, resolved into a signature with its QR
 * code as a data URI, and then inserted as a style element and an aside. Stylesheet and markup are
 * built separately and meet only in their class names, so the two must change together.
 */
import { WEBSITE_URL } from '@/core/hosts';
import { isRecord } from '@/core/text';
import { storedValue } from '@/native/storage';
import { EXPORT_FONTS, escapeExportHtml } from './html';
import { wornColors } from './wornColors';

/**
 * Everything but 'footer' is drawn as a corner, so a new entry here also needs its own corner rule
 * in brandSignatureStyle.
 */
const PLACEMENTS = ['footer', 'top-left', 'top-right', 'bottom-left', 'bottom-right'] as const;
export type BrandSignaturePlacement = (typeof PLACEMENTS)[number];

/** Where the user wants the app's name on what they export. The name itself is always there. */
export type BrandSignatureSpec = { enabled: true; qrMode: 'website'; placement: BrandSignaturePlacement };

/**
 * Frozen because the loading and normalizing functions hand out this very object, not a copy; a
 * caller that changed it would change the default for everyone.
 */
export const DEFAULT_BRAND_SIGNATURE_SPEC: BrandSignatureSpec = Object.freeze({
  enabled: true,
  qrMode: 'website',
  placement: 'footer',
});
/**
 * Placements are saved under this key, so renaming it sends users back to the footer.
 */
export const BRAND_SIGNATURE_PREFERENCE_KEY = '@norvane/export-brand-signature/v1';
/**
 * The box includes 5px of padding and a 1px border on each side, which leaves the code itself 112
 * - 2 × 6 = 100px.
 */
export const BRAND_SIGNATURE_MIN_QR_PX = 112;
export const ZOUNLO_WEBSITE_URL = `${WEBSITE_URL}/download/index.html`;

export type ResolvedBrandSignature = {
  enabled: boolean;
  placement: BrandSignaturePlacement;
  requestedQrMode: 'website';
  /** What is drawn; a feature that leaves the code out says so here. */
  effectiveQrMode: 'website' | 'none';
  /**
   * brandSignatureHtml goes by this field, not by the modes above: null drops the image and adds
   * the text-only class.
   */
  qrDataUri: string | null;
  qrLabel: string | null;
  fallbackReason: string | null;
};

/**
 * Accepts anything, since it also decodes stored data. Only an exact match with a known placement
 * survives: { enabled: false, placement: 'top-left' } becomes the default with 'top-left', while
 * 'middle' or null gives the default itself.
 */
export function normalizeBrandSignatureSpec(value: unknown): BrandSignatureSpec {
  const placement = isRecord(value) ? PLACEMENTS.find((known) => known === value.placement) : undefined;
  return placement ? { ...DEFAULT_BRAND_SIGNATURE_SPEC, placement } : DEFAULT_BRAND_SIGNATURE_SPEC;
}

const preference = storedValue({ key: BRAND_SIGNATURE_PREFERENCE_KEY, decode: normalizeBrandSignatureSpec });

export async function loadBrandSignatureSpec(): Promise<BrandSignatureSpec> {
  // A failed read counts as nothing stored, so an export goes on with the footer instead of
  // stopping.
  return (await preference.read().catch(() => null)) ?? DEFAULT_BRAND_SIGNATURE_SPEC;
}

/**
 * Returns what was written, which may differ from what was asked for. A failed write rejects, so
 * the caller never gets a value that was not kept.
 */
export async function saveBrandSignatureSpec(spec: unknown): Promise<BrandSignatureSpec> {
  const normalized = normalizeBrandSignatureSpec(spec);
  await preference.write(normalized);
  return normalized;
}

/** The code is drawn on first use, since the address is a setting of the build. */
async function websiteQrDataUri(): Promise<string> {
  // Loaded here so that the QR library is fetched only once a signature is resolved.
  const { renderSVG } = await import('uqr');
  return `data:image/svg+xml;base64,${btoa(renderSVG(ZOUNLO_WEBSITE_URL, { ecc: 'M', border: 1 }))}`;
}

/**
 * Takes nothing but the placement from the spec, and checks it once more; the other fields are
 * fixed.
 */
export async function resolveBrandSignature(spec: BrandSignatureSpec): Promise<ResolvedBrandSignature> {
  return {
    enabled: true,
    placement: normalizeBrandSignatureSpec(spec).placement,
    requestedQrMode: 'website',
    effectiveQrMode: 'website',
    qrDataUri: await websiteQrDataUri(),
    qrLabel: '扫码打开澄屿官网',
    fallbackReason: null,
  };
}

/** Features hand over their session, which the choice of this device does not need. */
export const resolveStoredBrandSignature = async (_token?: string | null) =>
  resolveBrandSignature(await loadBrandSignatureSpec());

/** The block's rules, in the colours that the app wears at this moment. */
export function brandSignatureStyle(): string {
  const { ink, line, white, brandDark, muted } = wornColors();
  const block = 'nv-brand-signature';
  // corner('top-left', 'top: 24px; left: 24px', 'start') gives a rule with those edges, flex-start
  // and left-aligned text. With 'end' the text keeps the right alignment of the shared copy rule.
  const corner = (name: string, edges: string, side: 'start' | 'end') =>
    `.${block}--${name} { ${edges}; justify-content: flex-${side};${side === 'start' ? ' text-align: left;' : ''} }`;
  return `
.${block} { position: relative; z-index: 20; box-sizing: border-box; color: ${ink}; font-family: ${EXPORT_FONTS}; }
.${block}--footer { width: 100%; min-height: 132px; margin-top: 24px; padding: 10px 24px; border-top: 1px solid ${line}; background: ${white}; display: flex; align-items: center; justify-content: flex-end; gap: 16px; }
.${block}--corner { position: fixed; z-index: 9999; width: 360px; max-width: calc(100% - 48px); min-height: 132px; padding: 10px 16px; background: ${white}; border: 1px solid ${line}; border-radius: 14px; box-shadow: 0 6px 20px rgba(32,48,42,.12); display: flex; align-items: center; gap: 14px; }
${corner('top-left', 'top: 24px; left: 24px', 'start')}
${corner('top-right', 'top: 24px; right: 24px', 'end')}
${corner('bottom-left', 'bottom: 24px; left: 24px', 'start')}
${corner('bottom-right', 'bottom: 24px; right: 24px', 'end')}
.${block}--text-only { min-height: 0; padding-top: 8px; padding-bottom: 8px; }
.${block}--text-only .${block}__visuals:empty { display: none; }
.${block}__copy { text-align: right; line-height: 1.45; }
.${block}--top-left .${block}__copy, .${block}--bottom-left .${block}__copy { text-align: left; }
.${block}__brand { font-size: 21px; font-weight: 800; letter-spacing: 2px; color: ${brandDark}; }
.${block}__hint { margin-top: 3px; font-size: 12px; color: ${muted}; }
.${block}__visuals { display: flex; align-items: center; justify-content: flex-end; gap: 8px; flex-shrink: 0; }
.${block}__mipo { width: 88px; height: 88px; object-fit: contain; object-position: center; }
.${block}__qr { width: ${BRAND_SIGNATURE_MIN_QR_PX}px; height: ${BRAND_SIGNATURE_MIN_QR_PX}px; box-sizing: border-box; object-fit: contain; padding: 5px; background: #fff; border: 1px solid ${line}; border-radius: 8px; }
`;
}

export function brandSignatureHtml(
  { enabled, placement, qrDataUri, qrLabel }: ResolvedBrandSignature,
  { mipoDataUri }: { mipoDataUri?: string } = {},
): string {
  if (!enabled) return '';
  const block = 'nv-brand-signature';
  // A 'top-left' signature without a code gets the block class plus --corner, --top-left and
  // --text-only; a footer gets --footer in place of the two corner classes.
  const classes = [
    block,
    ...(placement === 'footer' ? [`${block}--footer`] : [`${block}--corner`, `${block}--${placement}`]),
    ...(qrDataUri ? [] : [`${block}--text-only`]),
  ];
  const picture = (part: string, source: string, label: string) =>
    `<img class="${block}__${part}" src="${escapeExportHtml(source)}" alt="${escapeExportHtml(label)}">`;
  // Joined without any space, because the text-only rule hides the picture area through :empty,
  // and browsers do not match that on an element holding whitespace.
  return [
    `<aside class="${classes.join(' ')}" data-brand-signature="v1">`,
    `<div class="${block}__copy"><div class="${block}__brand">澄屿</div>`,
    `<div class="${block}__hint">让学习与生活，都有迹可循</div></div>`,
    `<div class="${block}__visuals">`,
    mipoDataUri ? picture('mipo', mipoDataUri, '当前装扮的珀珀') : '',
    qrDataUri ? picture('qr', qrDataUri, qrLabel || '澄屿二维码') : '',
    '</div></aside>',
  ].join('');
}

/** Puts the text before the closing tag, or where it belongs in a fragment that has none. */
function insertBefore(html: string, tag: RegExp, text: string, whenMissing: 'start' | 'end'): string {
  // Cuts the text at the first match instead of calling replace, where a "$&" in the inserted text
  // would be read as a pattern.
  const at = html.search(tag);
  if (at >= 0) return html.slice(0, at) + text + html.slice(at);
  return whenMissing === 'start' ? text + html : html + text;
}

export function applyBrandSignatureToHtml(html: string, signature: ResolvedBrandSignature): string {
  if (!signature.enabled) return html;
  const style = `<style data-brand-signature-style="v1">${brandSignatureStyle()}</style>`;
  // A fragment without a head gets its style in front, so the rules are known before the block
  // that closes it.
  const styled = insertBefore(html, /<\/head>/iu, style, 'start');
  return insertBefore(styled, /<\/body>/iu, brandSignatureHtml(signature), 'end');
}

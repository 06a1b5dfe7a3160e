import type { CapturedNoteSource, CapturedNoteSourceType } from '@/contracts/notes';
import { ownEntry, takeUnits } from '@/core/text';

export const LONGEST_NOTE_TITLE = 300;
/** What is captured elsewhere is cut to this; what people write themselves never is. */
export const LONGEST_CAPTURE = 204_800;

const LABELS: Record<CapturedNoteSourceType, string> = {
  question: '题目',
  wrong_question: '错题',
  knowledge_tree: '知识树',
  knowledge_card: '知识卡',
  chat: '聊天',
  footprint: '足迹',
  clinical_tool: '临床工具',
  collection: '收藏',
  personal_study_pack: '学习包',
  document_workshop: '文档工坊',
};

/** The last line of a captured note. `repairLegacyNoteLayout` knows old notes by it, so its words stay. */
export const capturedFrom = (label: string) => `—— 摘自澄屿${label}`;

export const capturedNoteTitle = ({ title }: CapturedNoteSource): string =>
  takeUnits(title.trim() || '学习摘录', LONGEST_NOTE_TITLE);

/** The short and the full form, once where the full one begins with the short one, and where they come from. */
export function capturedNoteBody({ type, ...source }: CapturedNoteSource): string {
  const excerpt = source.excerpt.trim();
  const detail = source.detail?.trim() ?? '';
  const label = ownEntry(LABELS, type);
  const paragraphs = [detail.startsWith(excerpt) ? '' : excerpt, detail, label ? capturedFrom(label) : ''];
  return paragraphs.filter(Boolean).join('\n\n');
}

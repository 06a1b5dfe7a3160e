/*
 * Turns the codes and numbers of study packs into display text, and holds the small rules that the
 * pack screens share about selections, statuses and request ids. Codes are looked up in tables,
 * mostly with a fallback for values the tables lack. Apart from `requestId`, which advances a
 * module-wide counter, the functions depend on their arguments and the fixed tables alone.
 */
import type { PackConfidence, PersonalStudyPack, PersonalStudyPackCapabilities } from '@/contracts/studyPacks';
import { ownEntry } from '@/core/text';

const SOURCES: Readonly<Record<string, string>> = {
  paste: '粘贴文字',
  image: '图片识别',
  txt: 'TXT',
  docx: 'Word',
  pdf: 'PDF',
};
/**
 * An unknown source gives an empty string, so `packMeta` then begins with its separator.
 */
export const sourceCopy = (sourceType: string) => ownEntry(SOURCES, sourceType) ?? '';

/**
 * Failure has no entry: any status missing here, including `failed`, reads as not generated.
 */
const STATUSES: Readonly<Record<string, string>> = { queued: '等待整理', generating: '正在整理', ready: '可以练习' };
export const statusCopy = (status: string) => ownEntry(STATUSES, status) ?? '未生成成功';

/**
 * A pasted text of 1200 characters that is ready reads "粘贴文字 · 1200 字 · 可以练习".
 */
export const packMeta = ({ sourceType, sourceCharCount, status }: PersonalStudyPack) =>
  `${sourceCopy(sourceType)} · ${sourceCharCount} 字 · ${statusCopy(status)}`;

export const isBeingMade = ({ status }: PersonalStudyPack) => status === 'queued' || status === 'generating';

/**
 * Null prices show as a dash, and a price of exactly 0 per question switches the wording to one
 * generation task. At 3 coins, 10 questions read "30 金币".
 */
type Prices = Pick<PersonalStudyPackCapabilities, 'coinsPerQuestion'> | null;

/** What so many questions cost at most. */
export const costCopy = (prices: Prices, count: number) =>
  prices?.coinsPerQuestion === 0 ? '1个生成任务' : `${prices ? prices.coinsPerQuestion * count : '—'} 金币`;

export const CONFIDENCES: readonly { value: PackConfidence; label: string }[] = [
  { value: 'uncertain', label: '不确定' },
  { value: 'likely', label: '大概会' },
  { value: 'certain', label: '很确定' },
];
/**
 * An unknown value reads as the least sure level.
 */
export const confidenceCopy = (confidence: string) =>
  CONFIDENCES.find(({ value }) => value === confidence)?.label ?? '不确定';

const HINTS: Readonly<Record<string, string>> = {
  multiple: '多选题 · 可选择多项（至少 2 项）',
  true_false: '判断题 · 请选择正确或错误',
};
export const personalStudyPackQuestionHint = (questionType: string) =>
  ownEntry(HINTS, questionType) ?? '单选题 · 请选择 1 项';

/**
 * Multiple choice needs at least 2 options, the other types exactly 1; the hints above state the
 * same numbers and must change along with this.
 */
export const isPersonalStudyPackSelectionComplete = (questionType: string, selected: readonly string[]) =>
  questionType === 'multiple' ? selected.length >= 2 : selected.length === 1;

/**
 * Shared by all callers in the module, so two ids made in the same millisecond still differ.
 */
let count = 0;
/** Names a write, so that it counts once however often it arrives. */
export const requestId = (prefix: string) => {
  count++;
  return `${prefix}-${Date.now()}-${count}${Math.random().toString(36).slice(2, 8)}`;
};

/*
 * Turns review times, due counts and job states into the Chinese texts for memory cards. Codes
 * from outside are looked up through ownEntry, so inherited property names do not count as known.
 * An unknown status gives null, whereas an unknown error still gets a general explanation.
 */
import type { RecallAssessment } from '@/contracts/recall';
import { ownEntry } from '@/core/text';

/** What the server does with each answer is said on its button. */
export const ASSESSMENT_LABELS: Readonly<Record<RecallAssessment, string>> = {
  remembered: '记住了 · 拉长间隔',
  fuzzy: '有点模糊 · 2天后',
  forgotten: '没记住 · 约12小时后',
};

const HOUR_MS = 60 * 60_000;

/**
 * Both times are in milliseconds.
 */
export function nextReviewCopy(nextReviewAt: number, now: number): string {
  const gap = nextReviewAt - now;
  if (gap <= 0) return '现在就可以复习';
  const hours = Math.round(gap / HOUR_MS);
  // Below 30 minutes the hours round to 0; exactly 30 minutes round up to 1.
  if (hours < 1) return '1 小时内再见';
  // Days are taken from the rounded hours: 23.5 hours become 24 and so read as one day.
  return hours < 24 ? `约 ${hours} 小时后再见` : `约 ${Math.round(hours / 24)} 天后再见`;
}

/**
 * 99 is still shown exactly, 100 becomes "99+", and with nothing due there is no badge.
 */
export const deckDueBadge = (dueCount: number): string | null =>
  dueCount > 0 ? `${dueCount > 99 ? '99+' : dueCount} 张待复习` : null;

const JOB_STATUS: Readonly<Record<string, string>> = {
  queued: '已经排上队了，马上开始生成…',
  running: '珀珀正在帮你拆卡片，大约需要半分钟…',
  succeeded: '生成好了！',
  failed: '这次没有生成成功。',
};
const TOO_LITTLE = '这段内容拆不出足够的卡片。换个更具体的说法试试，比如「抗生素的分类和各类代表药」。';
const JOB_ERRORS: Readonly<Record<string, string>> = {
  too_few_cards: TOO_LITTLE,
  all_duplicates: TOO_LITTLE,
  empty_field: TOO_LITTLE,
  ai_not_allowed: 'AI 服务当前不可用（未授权或已撤回授权）。可以在设置里查看 AI 授权状态。',
  budget_exceeded: '今天的 AI 用量已达上限，明天再来生成吧。',
  field_too_long: '生成的内容超出了卡片长度限制，换个更聚焦的主题试试。',
};

export const isMemoryCardJobPending = (status: string | null | undefined) =>
  status === 'queued' || status === 'running';

export const memoryCardJobStatusCopy = (status: string | null | undefined): string | null =>
  ownEntry(JOB_STATUS, status ?? '') ?? null;

export const memoryCardJobErrorCopy = (errorCode: string | null | undefined): string =>
  ownEntry(JOB_ERRORS, errorCode ?? '') ?? '生成没有完成，可能是网络或服务波动。稍后再试一次。';

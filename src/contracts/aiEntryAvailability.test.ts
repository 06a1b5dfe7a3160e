/*
 * Checks where a feature is sent, or which notice takes its place, for runtimes built up from
 * NOTHING. The table passes its rows through `outcome`, which reduces a resolution to two strings.
 * Two more tests look at the notice for a model that cannot see and at what runs with no model at
 * all.
 */
import { expect, it } from 'vitest';
import {
  AI_ENTRY_KEYS,
  type AiEntryKey,
  type AiEntryRuntime,
  aiEntryNoticeOf,
  resolveAiEntry,
} from './aiEntryAvailability';

const NOTHING: AiEntryRuntime = {
  platformAiAvailable: false,
  byokAllowed: false,
  byokConfigured: false,
  byokCapabilities: [],
  byokProviderId: null,
  byokModelId: null,
};
const PLATFORM = { ...NOTHING, platformAiAvailable: true };
const KEYS_ALLOWED = { ...NOTHING, byokAllowed: true };
const KIMI: AiEntryRuntime = {
  ...KEYS_ALLOWED,
  byokConfigured: true,
  byokCapabilities: ['chat'],
  byokProviderId: 'kimi',
  byokModelId: 'moonshot-v1-8k',
};
/**
 * The capabilities stay at chat alone, so this key serves `chat` but not `chat_image_vision`,
 * where the platform has to step in although the key is preferred.
 */
const BOTH: AiEntryRuntime = {
  ...KIMI,
  platformAiAvailable: true,
  preferredEngine: 'byok',
  byokProviderId: 'deepseek',
};

/** The engine, or the title of the notice. */
function outcome(entry: AiEntryKey, runtime: AiEntryRuntime) {
  const resolution = resolveAiEntry(entry, runtime);
  const { action } = resolution;
  // Asked for each row of the table: a feature is dimmed exactly when a notice stands in its
  // place.
  expect(resolution.dimmed).toBe(action.kind === 'guide');
  return [action.kind === 'run' ? action.engine : action.notice.title, resolution.statusLabel];
}

it.each<[string, AiEntryKey, AiEntryRuntime, string, string]>([
  ['nothing is there', 'notes_diagram', NOTHING, '笔记图示生成暂时不可用', '暂时不可用'],
  ['nothing is there', 'word_memorize', NOTHING, 'AI 记忆卡暂时不可用', '暂时不可用，已经生成好的'],
  ['nothing is there', 'footprint_comment', NOTHING, 'deterministic', '改用审核过的文案组合来回应'],
  ['only the platform', 'drug_card', PLATFORM, 'platform', '可用'],
  ['a key could be brought', 'sa_grading', KEYS_ALLOWED, '简答题批改需要你自己的 API 密钥', '需要你自己的 API 密钥'],
  ['a key could be brought', 'drug_card', KEYS_ALLOWED, '用药学习卡还不能用你自己的密钥', '暂不支持自带密钥，'],
  ['only a key', 'chat', KIMI, 'byok', '使用你的 月之暗面 Kimi 密钥'],
  ['only a key', 'footprint_comment', KIMI, 'deterministic', '改用审核过的文案组合来回应'],
  ['only a key', 'knowledge_tree', KIMI, '知识树生成还不能用你自己的密钥', '暂不支持自带密钥，'],
  ['only a key', 'chat_image_vision', KIMI, '当前模型不能读图', '当前模型不支持，聊天里的'],
  ['both, and the key preferred', 'chat', BOTH, 'byok', '使用你的 DeepSeek（深度求索） 密钥'],
  ['both, and the key preferred', 'chat_image_vision', BOTH, 'platform', '你的密钥用不了这个功能，本次用澄屿提供的'],
  ['both, and the key preferred', 'memory_summary', BOTH, 'platform', '这个功能暂时仍用澄屿提供的'],
  ['a preferred key that is not allowed', 'chat', { ...BOTH, byokAllowed: false }, 'platform', '可用'],
  ['both, without a preference', 'chat', { ...BOTH, preferredEngine: undefined }, 'platform', '可用'],
])('%s: %s', (_, entry, runtime, expected, label) => {
  const [reached, status] = outcome(entry, runtime);
  expect(reached).toBe(expected);
  // Labels of notices can go on with what still works, so the start is enough: `word_memorize`
  // with NOTHING yields the state, a comma and the row's whole `remains` text.
  expect(status.startsWith(label)).toBe(true);
});

it('says what is configured and what still works when the model cannot see', () => {
  const notice = aiEntryNoticeOf(resolveAiEntry('chat_image_vision', KIMI));
  expect(notice?.message).toMatch(/^你现在配的是 月之暗面 Kimi 的 moonshot-v1-8k，它只能处理文字。想让模型/u);
  // The dot matches no line break, so a single line up to the closing full stop must follow the
  // blank one.
  expect(notice?.message).toMatch(/\n\n在此期间：聊天里的.*。$/u);
});

it('has an answer for every entry before the server has spoken', () => {
  // What still runs with NOTHING are the entries that have `rules`, in the order in which the
  // catalog lists them.
  const running = AI_ENTRY_KEYS.filter((entry) => aiEntryNoticeOf(resolveAiEntry(entry, NOTHING)) === null);
  expect(AI_ENTRY_KEYS).toHaveLength(21);
  expect(running).toEqual(['chat', 'learning_coach', 'personal_study_pack', 'footprint_comment', 'feature_search']);
});

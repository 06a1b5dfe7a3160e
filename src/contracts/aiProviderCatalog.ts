import { LOCAL_ORIGIN, withoutEndSlashes } from '@/core/hosts';
import { isRecord } from '@/core/text';

/**
 * The providers for which a user can bring a key of their own. Their addresses, the links to their consoles and what
 * their keys begin with are settings of the build (names written out in full, see `core/hosts.ts`); a provider without
 * an address is not offered. A build that names none and belongs to the local server offers that server's test provider
 * in the place of each.
 */
const SETTINGS = {
  deepseek: [process.env.EXPO_PUBLIC_DEEPSEEK_API_URL, process.env.EXPO_PUBLIC_DEEPSEEK_CONSOLE_URL],
  qwen: [process.env.EXPO_PUBLIC_QWEN_API_URL, process.env.EXPO_PUBLIC_QWEN_CONSOLE_URL],
  kimi: [process.env.EXPO_PUBLIC_KIMI_API_URL, process.env.EXPO_PUBLIC_KIMI_CONSOLE_URL],
} as const;
/** Two lower-case letters and a hyphen, the same for all providers. */
export const API_KEY_PREFIX = process.env.EXPO_PUBLIC_AI_KEY_PREFIX || 'te-';

export const AI_PROVIDER_IDS = ['deepseek', 'qwen', 'kimi'] as const;
export type AiProviderId = (typeof AI_PROVIDER_IDS)[number];
export type AiModelCapability = 'chat' | 'vision' | 'web_search' | 'long_context';

export type AiProviderCatalogEntry = {
  id: AiProviderId;
  label: string;
  /** Without a slash at the end; empty when this build has no address for the provider. */
  baseUrl: string;
  modelsPath: string;
  keyPattern: RegExp;
  /** How to get a key; `consoleUrl` may be empty. */
  apply: { consoleUrl: string; steps: readonly string[]; notes: string };
  /** Offered when no usable list comes from the provider. */
  fallbackModels: readonly string[];
  keepModel(id: string): boolean;
  /** Lower comes first. */
  rankModel(id: string): number;
  /** For models of which the provider does not say what they can do. */
  inferCapabilities(id: string): AiModelCapability[];
};

// ── Where they are ───────────────────────────────────────────────────────────────────────────────────────────────────

/** A key must not travel in the clear. */
const secure = (url = '') => (/^https:\/\//i.test(url.trim()) ? withoutEndSlashes(url) : '');

const isTestBuild = LOCAL_ORIGIN !== '' && Object.values(SETTINGS).every(([api]) => !secure(api));

function addressesOf(id: AiProviderId, path: string) {
  const [api, console] = SETTINGS[id];
  const host = isTestBuild ? `${LOCAL_ORIGIN}/test-provider/${id}` : secure(api);
  return { baseUrl: host && host + path, consoleUrl: isTestBuild ? `${LOCAL_ORIGIN}/local` : secure(console) };
}

// ── What they have ───────────────────────────────────────────────────────────────────────────────────────────────────

const NOT_FOR_TALKING = /embed|rerank|tts|asr|audio|whisper|image-gen|wanx|ocr|moderation/i;
const DATED = /-(\d{4}|\d{6}|\d{8}|\d{4}-\d{2}-\d{2})$/;
const LAST_RANK = 6;

type Rules = {
  path: string;
  label: string;
  steps: readonly [string, string];
  notes: string;
  fallbackModels: readonly string[];
  keep: RegExp;
  /** In the order in which models are offered. */
  ranks: readonly RegExp[];
  vision: readonly RegExp[];
  longContext: readonly RegExp[];
};

const matches = (patterns: readonly RegExp[], model: string) => patterns.some((pattern) => pattern.test(model));

function provider(id: AiProviderId, rules: Rules): AiProviderCatalogEntry {
  const { baseUrl, consoleUrl } = addressesOf(id, rules.path);
  return {
    id,
    label: rules.label,
    baseUrl,
    modelsPath: '/models',
    keyPattern: new RegExp(`^${API_KEY_PREFIX}[A-Za-z0-9]{16,}$`),
    apply: {
      consoleUrl,
      steps: [...rules.steps, `复制以 ${API_KEY_PREFIX} 开头的那串，回到澄屿粘贴保存`],
      notes: rules.notes,
    },
    fallbackModels: rules.fallbackModels,
    keepModel: (model) => rules.keep.test(model) && !NOT_FOR_TALKING.test(model) && !DATED.test(model),
    rankModel(model) {
      const rank = rules.ranks.findIndex((pattern) => pattern.test(model));
      return rank < 0 ? LAST_RANK : rank;
    },
    inferCapabilities: (model) => [
      'chat',
      ...(matches(rules.vision, model) ? (['vision'] as const) : []),
      ...(matches(rules.longContext, model) ? (['long_context'] as const) : []),
    ],
  };
}

export const AI_PROVIDER_CATALOG: Readonly<Record<AiProviderId, AiProviderCatalogEntry>> = {
  deepseek: provider('deepseek', {
    path: '',
    label: 'DeepSeek（深度求索）',
    steps: ['用手机号注册并登录 DeepSeek 开放平台', '在左侧「API keys」页面点「创建 API key」'],
    notes: '新账号通常有少量赠送额度，用完需要充值；按用量计费，不用包月。',
    fallbackModels: ['deepseek-flash'],
    keep: /^/,
    ranks: [
      /^deepseek-flash$/,
      /^deepseek-v4-flash$/,
      /^deepseek-v4-pro$/,
      /^deepseek-(v4-flash-vision-exp|chat)$/,
      /^deepseek-reasoner$/,
    ],
    vision: [/^deepseek-(v4-)?flash$/, /vision/i],
    longContext: [/^deepseek-flash$/, /deepseek-v4/i],
  }),
  qwen: provider('qwen', {
    path: '/compatible-mode/v1',
    label: '通义千问（阿里云百炼）',
    steps: ['用阿里云账号登录百炼控制台并完成实名认证', '在「API-KEY 管理」里创建一个 API-KEY'],
    notes: '需要阿里云实名认证；多数模型有免费额度，超出后按用量计费。',
    fallbackModels: ['qwen-plus', 'qwen-turbo', 'qwen-max'],
    keep: /^qwen/i,
    ranks: [/^qwen-plus$/i, /^qwen-max$/i, /^qwen-turbo$/i, /^qwen-vl/i, /^qwen-long$/i],
    vision: [/-vl-|^qwen-vl/i],
    longContext: [/^qwen-long$/, /-(plus|max)$/i],
  }),
  kimi: provider('kimi', {
    path: '/v1',
    label: '月之暗面 Kimi',
    steps: ['用手机号注册并登录 Moonshot 开放平台', '在「API Key 管理」里新建一个 API Key'],
    notes: '新账号有赠送额度；充值前有并发与速率限制，日常使用一般够。',
    fallbackModels: ['moonshot-v1-32k', 'moonshot-v1-8k', 'moonshot-v1-128k'],
    keep: /^(moonshot|kimi)/i,
    ranks: [/^moonshot-v1-32k$/i, /^moonshot-v1-128k$/i, /^moonshot-v1-8k$/i, /vision/i],
    vision: [/vision/i],
    longContext: [/-(128k|256k|1m)\b/i],
  }),
};

/** Those that this build can reach. */
export const OFFERED_AI_PROVIDER_IDS = AI_PROVIDER_IDS.filter((id) => AI_PROVIDER_CATALOG[id].baseUrl !== '');

export function isAiProviderId(value: unknown): value is AiProviderId {
  return (AI_PROVIDER_IDS as readonly unknown[]).includes(value);
}

// ── Keys ─────────────────────────────────────────────────────────────────────────────────────────────────────────────

export const isPlausibleApiKey = (providerId: AiProviderId, key: string): boolean =>
  AI_PROVIDER_CATALOG[providerId].keyPattern.test(key.trim());

/** Shows no more of a key than its last four characters. */
export function maskApiKey(key: string): string {
  const trimmed = key.trim();
  return trimmed.length <= 4 ? '****' : `${API_KEY_PREFIX}****${trimmed.slice(-4)}`;
}

// ── Models ───────────────────────────────────────────────────────────────────────────────────────────────────────────

export type ProviderModelEntry = { id: string; capabilities: string[] | null };
export type PresentedModel = { id: string; capabilities: AiModelCapability[] };

export const MAX_PRESENTED_MODELS = 5;

/** Reads a provider's list; whatever is no model is skipped. */
export function parseProviderModelEntries(body: unknown): ProviderModelEntry[] {
  const data = isRecord(body) ? body.data : body;
  return (Array.isArray(data) ? data : []).flatMap((item: unknown) => {
    if (!isRecord(item) || typeof item.id !== 'string' || !item.id.trim()) return [];
    const { capabilities } = item;
    const named = Array.isArray(capabilities) ? capabilities.filter((name) => typeof name === 'string') : null;
    return { id: item.id.trim(), capabilities: named };
  });
}

/** Providers use words of their own; the first that fits counts. */
const CAPABILITY_WORDS: readonly [RegExp, AiModelCapability][] = [
  [/vision|image/i, 'vision'],
  [/search|web/i, 'web_search'],
  [/long/i, 'long_context'],
  [/chat|text/i, 'chat'],
];

function capabilitiesOf(provider: AiProviderCatalogEntry, { id, capabilities }: ProviderModelEntry) {
  if (!capabilities?.length) return provider.inferCapabilities(id);
  const known = capabilities.flatMap((name) => CAPABILITY_WORDS.find(([word]) => word.test(name))?.[1] ?? []);
  return [...new Set<AiModelCapability>(['chat', ...known])];
}

const usableEntries = (provider: AiProviderCatalogEntry, entries: readonly ProviderModelEntry[] | null) =>
  (entries ?? []).filter(({ id }) => id.trim() !== '' && provider.keepModel(id));

/** The few models that the user picks from, the best known first. */
export function selectPresentableModels(
  providerId: AiProviderId,
  entries: readonly ProviderModelEntry[] | null,
): PresentedModel[] {
  const provider = AI_PROVIDER_CATALOG[providerId];
  const usable = usableEntries(provider, entries);
  const candidates = usable.length > 0 ? usable : provider.fallbackModels.map((id) => ({ id, capabilities: null }));
  return candidates
    .filter(({ id }, index) => candidates.findIndex((other) => other.id === id) === index)
    .sort((a, b) => provider.rankModel(a.id) - provider.rankModel(b.id) || a.id.localeCompare(b.id))
    .slice(0, MAX_PRESENTED_MODELS)
    .map((entry) => ({ id: entry.id, capabilities: capabilitiesOf(provider, entry) }));
}

export type ModelDirectory = { models: PresentedModel[]; source: 'live' | 'fallback' };

export function resolveModelDirectory(
  providerId: AiProviderId,
  entries: readonly ProviderModelEntry[],
): ModelDirectory {
  const isLive = usableEntries(AI_PROVIDER_CATALOG[providerId], entries).length > 0;
  return { models: selectPresentableModels(providerId, entries), source: isLive ? 'live' : 'fallback' };
}

/*
 * Decides whether the platform's model, the user's own key or fixed rules serve an AI feature, and
 * words the notice when none can. One table describes the features; the key list, the frozen
 * catalog and the set of entries open to own keys are derived from it as the module loads.
 * `resolveAiEntry` weighs a row against the runtime that the caller passes in and returns a run or
 * a guide action with a short status line. It keeps no state, so a changed key or server setting
 * shows after resolving again.
 */
import { AI_PROVIDER_CATALOG, type AiModelCapability, type AiProviderId } from './aiProviderCatalog';

/** Whose model answers: the one that the app's server pays for, or the one that the user's own key opens. */
export type AiEngineChoice = 'platform' | 'byok';
export const DEFAULT_AI_ENGINE_CHOICE: AiEngineChoice = 'platform';

export type AiEntryCatalogEntry = {
  /** The feature's name in notices. */
  label: string;
  /** What the own key's model must be able to do. */
  requiredCapability: 'chat' | 'vision';
  /** What rules do where no model can be had. */
  deterministicExecutor: string | null;
  /** What goes on working without a model. */
  offlineRemains: string | null;
  /**
   * AI_ENTRY_CATALOG sets it to true for each row; `resolveAiEntry` needs it together with
   * `platformAiAvailable` before the platform counts as usable.
   */
  platformCapable: boolean;
};

/**
 * The short form in which rows are written. A missing `vision` becomes the capability 'chat',
 * missing `rules` or `remains` become null in the catalog, and `ownKey` goes into
 * BYOK_WIRED_ENTRIES instead of the catalog.
 */
type Entry = { label: string; vision?: true; rules?: string; remains?: string; ownKey?: true };

/** Every feature that calls a language model. */
const ENTRIES = {
  chat: {
    label: '和珀珀聊天',
    rules: '规则回复库仍可回应常见问题，也能照常执行计划、提醒、记账这些指令',
    ownKey: true,
  },
  chat_image_vision: {
    label: '让模型直接看图',
    vision: true,
    remains:
      '聊天里的「图片问珀珀」仍可用本机文字识别把图里的字提出来再提问（原图不外发），但没有视觉模型就读不懂图本身的内容',
    ownKey: true,
  },
  question_explanation: {
    label: 'AI 解题解析',
    remains: '题库里已经存好的解析照常显示；还没存过解析的题目不会新写一份',
  },
  question_generation: { label: 'AI 出题', remains: '题库现有题目照常抽取练习；不能按你的要求新出题' },
  word_memorize: {
    label: 'AI 记忆卡',
    remains: '已经生成好的记忆卡与复习计划照常使用；不能新生成记忆卡',
    ownKey: true,
  },
  learning_quiz: { label: 'AI 英语练习', remains: '已经缓存过的练习题与模拟考照常做；不能新生成练习' },
  learning_coach: {
    label: '学习教练建议',
    rules: '根据你的做题数据按规则给出的学习建议照常可用（这一项本来就不需要模型）',
  },
  knowledge_tree: {
    label: '知识树生成',
    remains: '已经生成过的知识树和公共学习池里的树照常浏览；不能新生成知识树',
  },
  knowledge_card: { label: '知识卡重新整理', remains: '已有的知识卡照常查看与复习；不能重新整理出新卡' },
  notes_diagram: { label: '笔记图示生成', ownKey: true },
  medical_note_summary: { label: '笔记 AI 摘要' },
  document_workshop: {
    label: '文书工坊',
    remains: '模板填写、手动起稿与四种导出照常可用；不能 AI 起稿',
    ownKey: true,
  },
  drug_card: { label: '用药学习卡', remains: '已经生成的卡片照常查看；不能新生成用药学习卡' },
  personal_study_pack: {
    label: '个人学习包',
    rules: '没有模型时，题目和知识卡按资料的原句整理',
    ownKey: true,
  },
  study_plan_narration: {
    label: '学习计划讲解',
    remains: '计划本身照常按规则排布与提醒，只是少了那段讲解文案',
    ownKey: true,
  },
  footprint_comment: { label: '珀珀回应你的足迹', rules: '改用审核过的文案组合来回应' },
  feature_search: {
    label: '用一句话找功能',
    rules: '按功能名称的本机关键词匹配照常可用，只是读不懂更自然的描述',
    ownKey: true,
  },
  bookkeeping_assist: {
    label: '记账助手',
    remains: '手动记一笔、模板、快捷记账照常可用；不能截图记账或一句话自动记账',
    ownKey: true,
  },
  clinical_writing: {
    label: '病历书写润色',
    remains: '文书模板、本地编辑与导出照常可用；不能 AI 润色',
    ownKey: true,
  },
  sa_grading: { label: '简答题批改', remains: '可以对照参考答案自己判分；不能 AI 阅卷', ownKey: true },
  memory_summary: { label: '长期记忆归纳', remains: '已经记下的内容照常查看和手动整理；不能自动归纳' },
} satisfies Record<string, Entry>;

/**
 * `satisfies` checks the rows without widening their keys, so a new row extends this union by
 * itself.
 */
export type AiEntryKey = keyof typeof ENTRIES;

/**
 * The cast gives back the key type that Object.entries widens to string. The rows keep the order
 * in which they are written, and so does AI_ENTRY_KEYS.
 */
const ROWS = Object.entries(ENTRIES) as [AiEntryKey, Entry][];

export const AI_ENTRY_KEYS: readonly AiEntryKey[] = Object.freeze(ROWS.map(([key]) => key));

export const AI_ENTRY_CATALOG = Object.freeze(
  Object.fromEntries(
    ROWS.map(([key, { label, vision, rules, remains }]) => [
      key,
      Object.freeze({
        label,
        requiredCapability: vision ? 'vision' : 'chat',
        deterministicExecutor: rules ?? null,
        offlineRemains: remains ?? null,
        platformCapable: true,
      }),
    ]),
  ),
) as Readonly<Record<AiEntryKey, Readonly<AiEntryCatalogEntry>>>;

/** The entries that an own key can serve. */
export const BYOK_WIRED_ENTRIES: ReadonlySet<AiEntryKey> = new Set(
  ROWS.filter(([, { ownKey }]) => ownKey).map(([key]) => key),
);

/** What an entry is resolved against. */
export type AiEntryRuntime = {
  platformAiAvailable: boolean;
  /** The server lets people bring own keys. */
  byokAllowed: boolean;
  byokConfigured: boolean;
  byokCapabilities: readonly AiModelCapability[];
  byokProviderId: AiProviderId | null;
  byokModelId: string | null;
  preferredEngine?: AiEngineChoice;
};

export type AiEntryNotice = {
  title: string;
  message: string;
  primaryActionLabel: string;
  primaryAction: 'open_ai_key_settings' | 'none';
};

export type AiEntryResolution = {
  entry: AiEntryKey;
  action:
    | { kind: 'run'; engine: AiEngineChoice | 'deterministic' }
    /** The feature does not run now. */
    | { kind: 'guide'; notice: AiEntryNotice; offlineRemains: string | null };
  dimmed: boolean;
  /** A short line for the control that starts the feature. */
  statusLabel: string;
};

export const BYOK_PRIVACY_PROMISE = '密钥只保存在这台手机上，不会上传到澄屿服务器。';
const SETTINGS = '「设置 → AI 密钥」';

/** Where the feature runs now, or why it does not. */
export function resolveAiEntry(entry: AiEntryKey, runtime: AiEntryRuntime): AiEntryResolution {
  const row = AI_ENTRY_CATALOG[entry];
  const keyReady = runtime.byokAllowed && runtime.byokConfigured;
  // A ready key may still not serve: with 'chat' alone it fails for `chat_image_vision`, which
  // needs 'vision'. Whether the entry is wired is asked separately, since that leads to another
  // answer.
  const keyServes = keyReady && runtime.byokCapabilities.includes(row.requiredCapability);
  const keyPreferred = (runtime.preferredEngine ?? DEFAULT_AI_ENGINE_CHOICE) === 'byok';
  const platformUsable = row.platformCapable && runtime.platformAiAvailable;
  const wired = BYOK_WIRED_ENTRIES.has(entry);

  const run = (engine: AiEngineChoice | 'deterministic', statusLabel: string): AiEntryResolution => ({
    entry,
    action: { kind: 'run', engine },
    dimmed: false,
    statusLabel,
  });
  const guide = (notice: AiEntryNotice, state: string, { tellsRemains = true } = {}): AiEntryResolution => ({
    entry,
    action: { kind: 'guide', notice, offlineRemains: row.offlineRemains },
    dimmed: true,
    statusLabel: tellsRemains && row.offlineRemains ? `${state}，${row.offlineRemains}` : state,
  });

  // The platform comes first unless the user prefers a key that can do the job. If the key is
  // preferred and ready here, it must lack the capability, which is what the longer label says.
  if (platformUsable && !(keyPreferred && keyServes)) {
    return run('platform', keyPreferred && keyReady ? '你的密钥用不了这个功能，本次用澄屿提供的' : '可用');
  }
  // Also reached without a preference when the platform is unavailable: the key then steps in.
  if (keyServes && wired) {
    const provider = providerLabel(runtime);
    return run('byok', provider ? `使用你的 ${provider} 密钥` : '使用你自己的密钥');
  }
  // A platform that is still usable here means a preferred, capable key whose entry is not wired,
  // as for `memory_summary`.
  if (keyServes && platformUsable) return run('platform', '这个功能暂时仍用澄屿提供的');
  // From here on the platform is not usable. Rules come before any notice, so an entry that has
  // them is never dimmed.
  if (row.deterministicExecutor !== null) return run('deterministic', row.deterministicExecutor);
  if (keyServes) return guide(notWiredNotice(row), '暂不支持自带密钥');
  // The key is ready but its model lacks the capability, so both notices suggest another model.
  if (keyReady) {
    const notice = row.requiredCapability === 'vision' ? needsVisionNotice(row, runtime) : weakModelNotice(row);
    return guide(notice, '当前模型不支持');
  }
  // Asked before wiring, because a request for a key would lead nowhere while the server admits
  // none.
  if (!runtime.byokAllowed) return guide(byokBlockedNotice(row), '暂时不可用');
  // Keys are allowed but none is configured. The status line stays short; what still works is told
  // in the notice.
  if (wired) return guide(needsKeyNotice(row), '需要你自己的 API 密钥', { tellsRemains: false });
  return guide(notWiredNotice(row), '暂不支持自带密钥');
}

export const aiEntryNoticeOf = ({ action }: AiEntryResolution): AiEntryNotice | null =>
  action.kind === 'guide' ? action.notice : null;

export const shouldPresentPlatformAi = ({ platformAiAvailable }: Pick<AiEntryRuntime, 'platformAiAvailable'>) =>
  platformAiAvailable;

/**
 * An id without a catalog row gives undefined, just as null does, and the texts then name no
 * provider.
 */
const providerLabel = ({ byokProviderId }: AiEntryRuntime) =>
  byokProviderId === null ? undefined : AI_PROVIDER_CATALOG[byokProviderId]?.label;

const remainsFirst = ({ offlineRemains }: AiEntryCatalogEntry) => (offlineRemains ? `${offlineRemains}。` : '');

/**
 * For cases that the user can settle in the settings; `acknowledged` is for those where there is
 * nothing to do but wait.
 */
const toSettings = (title: string, message: string, primaryActionLabel: string): AiEntryNotice => ({
  title,
  message,
  primaryActionLabel,
  primaryAction: 'open_ai_key_settings',
});

const acknowledged = (title: string, message: string): AiEntryNotice => ({
  title,
  message,
  primaryActionLabel: '知道了',
  primaryAction: 'none',
});

const needsKeyNotice = (row: AiEntryCatalogEntry) =>
  toSettings(
    `${row.label}需要你自己的 API 密钥`,
    `${remainsFirst(row)}这个功能要调用大模型，需要一个你自己申请的 API 密钥。到${SETTINGS}填一个就能用，支持 DeepSeek、通义千问、Kimi 三家，页面里有每一家的申请入口和一步步的图文说明。${BYOK_PRIVACY_PROMISE}`,
    '去填密钥',
  );

/**
 * The message quotes the status line of a run with an own key, so the wording of the two has to
 * change together.
 */
const notWiredNotice = (row: AiEntryCatalogEntry) =>
  acknowledged(
    `${row.label}还不能用你自己的密钥`,
    `${remainsFirst(row)}${row.label}目前还没有接上自带密钥，暂时用不了。我们正在逐个接通，接通后你不用做任何操作就会自动生效。已经接通的入口会直接写着「使用你的 XX 密钥」。`,
  );

function needsVisionNotice({ offlineRemains }: AiEntryCatalogEntry, runtime: AiEntryRuntime) {
  const provider = providerLabel(runtime);
  const model = runtime.byokModelId;
  // Both names are needed for the exact sentence; if either is missing, the general one is used.
  const configured =
    provider && model ? `你现在配的是 ${provider} 的 ${model}，它只能处理文字。` : '你现在配的模型只能处理文字。';
  const meanwhile = offlineRemains ? `\n\n在此期间：${offlineRemains}。` : '';
  return toSettings(
    '当前模型不能读图',
    `${configured}想让模型直接看图片，需要在${SETTINGS}换一个带视觉能力的模型（比如通义千问的 qwen-vl 系列、Kimi 的 vision 版本）。模型列表是从厂商实时拉的，换 Key 或换模型后这里会自动跟着变。${meanwhile}`,
    '去换模型',
  );
}

const weakModelNotice = (row: AiEntryCatalogEntry) =>
  toSettings(
    `${row.label}用不了当前模型`,
    `${remainsFirst(row)}你配的模型不具备这个功能需要的能力。到${SETTINGS}换一个模型再试。`,
    '去换模型',
  );

/**
 * Also shown to a user whose key is configured, because `keyReady` is false as soon as the server
 * disallows own keys.
 */
const byokBlockedNotice = (row: AiEntryCatalogEntry) =>
  acknowledged(
    `${row.label}暂时不可用`,
    `${remainsFirst(row)}需要大模型的功能正在临时停用（通常是在处理一次故障或合规核查）。这不是你的设备或密钥的问题，恢复后不用做任何操作就会自动可用；不需要模型的功能不受影响，照常可以用。`,
  );

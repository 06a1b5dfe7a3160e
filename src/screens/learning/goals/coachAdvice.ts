/*
 * Turns a failed advice request into a message with a possible next action, and decides what the
 * button for requesting advice looks like. The two are joined by the failure's kind: the first
 * function sets it, and the second takes it back as failureKind to hide the button, turn it into a
 * guide or leave it usable.
 */
import { isRecord } from '@/core/text';

export type AiCoachFailureView = {
  kind: string;
  title: string;
  message: string;
  action: 'open_settings' | 'retry' | null;
};
export type AiCoachGenerateControl = { visible: boolean; enabled: boolean; label: string; mode: 'generate' | 'guide' };

const view = (
  kind: string,
  title: string,
  message: string,
  action: AiCoachFailureView['action'] = null,
): AiCoachFailureView => ({ kind, title, message, action });

const MINOR = view(
  'minor_locked',
  '当前账号不能使用智能生成功能',
  '该账号的年龄状态不允许开启智能学习建议，其他学习功能不受影响。',
);
/**
 * Keyed by the code on the thrown error, while the view carries a kind that can differ:
 * birth_year_required becomes age_required, and both minor codes share one view. FINAL and the
 * button logic compare kinds, so a changed kind must be changed there too.
 */
const BY_CODE = new Map([
  [
    'consent_required',
    view(
      'consent_required',
      '需要你先决定是否开启智能服务',
      '请在弹出的授权说明中选择。未同意前不会调用模型；开启后请再次点击生成。',
    ),
  ],
  [
    'consent_withdrawn',
    view(
      'consent_withdrawn',
      'AI 智能服务已关闭',
      '你之前撤回了授权。学习目标和普通推荐仍可使用；如需生成这份建议，请先到设置重新开启。',
      'open_settings',
    ),
  ],
  [
    'birth_year_required',
    view(
      'age_required',
      '请先补全年龄信息',
      '智能学习建议仅向已完成成年信息确认的账号开放。补填完成后再回来主动生成。',
    ),
  ],
  ['minor_locked', MINOR],
  ['minor_rejected', MINOR],
  [
    'live_ai_disabled',
    view(
      'live_ai_disabled',
      '智能学习建议暂未开放',
      '你仍可正常使用目标、掌握度和确定性下一步推荐；开放后这里会自动恢复入口。',
    ),
  ],
  [
    'byok_required',
    view(
      'byok_required',
      '这份建议需要你自己的 API 密钥',
      '目标、掌握度和确定性下一步推荐照常可用；想要这份生成式建议，请到「设置 → AI 密钥」填一个自己申请的密钥。密钥只保存在你的手机上。',
      'open_settings',
    ),
  ],
  [
    'invite_beta_ai_only',
    view(
      'invite_only',
      '当前账号暂未进入智能服务内测',
      '学习目标和普通推荐仍可使用；智能学习建议目前只对符合条件的成年内测账号开放。',
    ),
  ],
]);
const INVALID = ['ApiContractValidationError', 'LearningCatalogValidationError'];

/** Why there is no advice, and what the user can do about it. */
export function aiCoachAdviceFailureView(thrown: unknown): AiCoachFailureView {
  // Anything can be thrown, so a value that is not a record is read as one with no fields and ends
  // in the unknown view.
  const { name, code, status, message } = isRecord(thrown) ? thrown : ({} as Record<string, unknown>);
  // Codes are looked up before the status, so an error with status 429 and a known code gets the
  // view of its code. A missing code becomes the string 'undefined', which matches no entry.
  const known = BY_CODE.get(name === 'AiConsentRequiredError' ? 'consent_required' : String(code));
  if (known) return known;
  if (status === 429) {
    const text = '每分钟最多主动生成 3 次。请稍等一分钟再试，当前学习记录不会受到影响。';
    return view('rate_limited', '操作有点频繁', text, 'retry');
  }
  if (status === 401) return view('session_expired', '登录状态已失效', '请重新登录后再生成学习建议。');
  if (name === 'NetworkError') {
    const told = typeof message === 'string' && message.trim() ? message : '请检查网络后再试。';
    return view('network', '暂时连不上服务器', told, 'retry');
  }
  if (INVALID.includes(String(name))) {
    return view('invalid_response', '学习建议没有通过安全校验', '本次结果不会显示或保存，请稍后再试。', 'retry');
  }
  const text = '请稍后再试；现有目标、学习记录和普通推荐不会受到影响。';
  return view('unknown', '暂时没能生成学习建议', text, 'retry');
}

export const aiCoachActivityLabel = (activityType: string) =>
  activityType === 'practice_questions' ? '练习题' : '知识复习';

export function aiCoachEvidenceLabel(caution: string): string {
  if (caution === 'stale') return '证据较旧';
  return caution === 'limited' ? '证据较少' : '证据较充分';
}

/** Nothing that the user does on this page changes these. */
const FINAL = ['minor_locked', 'invite_only', 'session_expired', 'age_required'];

/**
 * The order of the checks decides. Loading and final failures hide the button, then unavailable AI
 * turns it into a guide, then missing recommendations disable it. With failureKind 'byok_required'
 * the guide is shown even if aiRunnable is true; after 'rate_limited' the button can be pressed
 * again.
 */
export function aiCoachGenerateControl(input: {
  aiRunnable: boolean;
  recommendationsReady: boolean;
  loading: boolean;
  failureKind: string | null;
  hasOutcome: boolean;
}): AiCoachGenerateControl {
  const { aiRunnable, recommendationsReady, loading, failureKind, hasOutcome } = input;
  if (loading || FINAL.includes(failureKind ?? '')) {
    return { visible: false, enabled: false, label: '', mode: 'generate' };
  }
  if (!aiRunnable || failureKind === 'live_ai_disabled' || failureKind === 'byok_required') {
    return { visible: true, enabled: true, label: '怎么启用智能建议', mode: 'guide' };
  }
  if (!recommendationsReady) {
    return { visible: true, enabled: false, label: '先完成主目标与下一步推荐', mode: 'generate' };
  }
  return { visible: true, enabled: true, label: hasOutcome ? '再次主动生成' : '生成只读建议', mode: 'generate' };
}

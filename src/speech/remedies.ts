/*
 * Turns the diagnostics of the system's engine into something a user can read and act on. The code
 * and the text of a failure are trimmed in one place, and if either remains, a plan is chosen from
 * them. A caller may then put the offline download on top of that plan. Nothing here holds state
 * or starts an action: a plan only names its remedies.
 */
import type { SpeechDiagnostics, SpeechResult } from './requests';

export type SpeechRemedy = 'open_speech_settings' | 'install_voice_data' | 'download_offline_pack' | 'retry';

export const SPEECH_REMEDY_LABELS: Record<SpeechRemedy, string> = {
  open_speech_settings: '打开系统朗读设置',
  install_voice_data: '下载系统语音数据',
  download_offline_pack: '下载珀珀语音包',
  retry: '再试一次',
};

/** Why the system's voice is silent, and what can be done about it, the best first. */
export type SpeechAvailabilityPlan = { blocked: boolean; title: string; message: string; actions: SpeechRemedy[] };

/** The trimmed code and text of the engine's failure; both are empty while it works. */
export const systemSpeechFailure = ({ errorCode, error }: SpeechDiagnostics) => ({
  code: errorCode?.trim() ?? '',
  text: error?.trim() ?? '',
});

export function isSystemSpeechBroken(diagnostics: SpeechDiagnostics): boolean {
  const { code, text } = systemSpeechFailure(diagnostics);
  return code !== '' || text !== '';
}

export function planSpeechAvailability(diagnostics: SpeechDiagnostics): SpeechAvailabilityPlan {
  // A code of only blanks counts as no failure. The engine count is not looked at here, so zero
  // engines without a code or text do not block.
  if (!isSystemSpeechBroken(diagnostics)) return { blocked: false, title: '', message: '', actions: [] };
  const { code, text } = systemSpeechFailure(diagnostics);
  // Stands before the other codes because a count of zero outweighs them: 'language_unavailable'
  // with engineCount 0 gets this plan, as voice data is no use without an engine.
  if (code === 'no_engine_installed' || diagnostics.engineCount === 0) {
    return {
      blocked: true,
      title: '珀珀还不能出声',
      message:
        '这台手机里没有可用的语音引擎。多数手机在「设置 → 无障碍 / 语言输入 → 文字转语音」里自带一个，打开选中就能用；实在没有的话，卡片和例句的中文释义照常可以看。',
      actions: ['open_speech_settings', 'retry'],
    };
  }
  if (code === 'language_unavailable') {
    return {
      blocked: true,
      title: '语音引擎缺中文/英文语音包',
      message:
        '手机上的语音引擎起来了，但没装中文或英文的语音数据。点下面下载语音包，或到系统朗读设置里换一个已经带中英文的引擎。',
      actions: ['install_voice_data', 'open_speech_settings', 'retry'],
    };
  }
  if (code === 'engine_init_failed') {
    return {
      blocked: true,
      title: '语音引擎启动失败',
      message:
        '手机上装着语音引擎，但这次都没能启动（有些机型会把它冻结或省电清理掉）。到系统朗读设置里把默认引擎换一个再回来试试。',
      actions: ['open_speech_settings', 'retry'],
    };
  }
  // Unknown codes, and failures that have only a text, end here. Code 'odd' with text ' 引擎忙 '
  // shows '引擎忙'; without a text the fixed sentence is shown.
  return {
    blocked: true,
    title: '珀珀暂时读不出声音',
    message: text || '朗读服务这次没能启动。',
    actions: ['open_speech_settings', 'retry'],
  };
}

export function withOfflineDownloadOffer(plan: SpeechAvailabilityPlan, offered: boolean): SpeechAvailabilityPlan {
  // The same object comes back when there is nothing to add, so a second call does not list the
  // download twice.
  if (!offered || !plan.blocked || plan.actions.includes('download_offline_pack')) return plan;
  return { ...plan, actions: ['download_offline_pack', ...plan.actions] };
}

/**
 * Both must hold: a refusal while the engine reports no failure, as for a request without words,
 * brings up no remedy.
 */
export const shouldSurfaceSpeechRemedy = (result: SpeechResult, diagnostics: SpeechDiagnostics) =>
  !result.accepted && planSpeechAvailability(diagnostics).blocked;

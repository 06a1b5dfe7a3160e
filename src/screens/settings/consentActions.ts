/*
 * Builds the handlers for the two consent switches of the settings page from one shared routine. A
 * toggle asks for confirmation in wording that depends on the direction, passes the choice to the
 * session's own function, and reports a failure as a notice. The switches are not set here, so a
 * failed request leaves nothing to roll back.
 */
import type { SettingsAccountActionInputs } from './createSettingsAccountActions';
import { createSheetRequests } from './sheetRequests';

const TEXTS = {
  ai: {
    on: {
      title: '开启 AI 智能服务',
      message:
        '你主动提交的内容可用于 DeepSeek 生成本次结果；经安全筛查和去标识的少量最终可见短片段也可进入澄屿内部人工审核候选。详情见“我的数据与隐私”。',
      confirmLabel: '同意并开启',
    },
    off: {
      title: '关闭 AI 智能服务',
      message:
        '关闭后不再发起新的 AI 生成，也不再收集新的改进候选；仍可关联到账号且未导出的候选会删除。非 AI 功能正常使用。',
      confirmLabel: '确定撤回',
      destructive: true,
    },
  },
  contribution: {
    on: {
      title: '开启公共内容共创',
      message:
        '开启后可投稿珀珀彩蛋创意，并在需要时把通过筛查的合格内容加入公共内容池。AI 功能仍单独检查 AI 智能服务授权。',
      cancelLabel: '暂不开启',
      confirmLabel: '同意并开启',
    },
    off: {
      title: '关闭公共内容共创',
      message: '关闭后不能再提交新的共创内容；已有题库、彩蛋册和已生成内容仍可查看。',
      confirmLabel: '确定关闭',
      destructive: true,
    },
  },
};

/** The switches show what the session knows, so they move once the server has agreed. */
export function consentActions(settings: SettingsAccountActionInputs) {
  const { token, aiBusy, contributionBusy } = settings;
  const { fail } = createSheetRequests(settings);

  const ask =
    (
      texts: typeof TEXTS.ai | typeof TEXTS.contribution,
      busy: boolean,
      setBusy: (busy: boolean) => void,
      consent: (given: boolean) => Promise<unknown>,
    ) =>
    async (on: boolean) => {
      // The guards run before the dialog, so nobody is asked without a token or while the page
      // shows a request as running. With on = false the off texts are used, and declining ends
      // here, before busy is set.
      if (!token || busy || !(await settings.confirmDialog(on ? texts.on : texts.off))) return;
      setBusy(true);
      try {
        await consent(on);
      } catch {
        fail('操作失败', '网络异常，请稍后重试。');
      } finally {
        // Runs after success and failure alike; a flag left on would make the guard above turn
        // down later toggles.
        setBusy(false);
      }
    };

  return {
    onToggleAiConsent: ask(TEXTS.ai, aiBusy, settings.setAiBusy, settings.setAiAuthorization),
    onTogglePublicContribution: ask(
      TEXTS.contribution,
      contributionBusy,
      settings.setContributionBusy,
      settings.setPublicContentContributionAuthorization,
    ),
  };
}

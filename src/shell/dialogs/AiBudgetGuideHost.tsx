/*
 * Shows a dialog when a request reports that the day's AI budget is used up. The API layer calls
 * the handler set here, notifyAiBudgetExceeded drops repeats, and the opener slot carries the call
 * into the mounted component. Before it shows anything, the component looks in storage for a mark
 * that the user wants quiet today.
 */
import { useEffect } from 'react';
import { setAiBudgetExceededHandler } from '@/api/errors';
import { useAppDialog } from '@/components/ui';
import { createSlot } from '@/core/signals';
import { keyValue } from '@/native/keyValue';
import { navigationRef } from '@/navigation/navigationRef';
import { openDestination } from '@/navigation/pendingNavigation';

const QUIET_MS = 10 * 60 * 1000;
const opener = createSlot<() => void>();
let lastAccepted = 0;

/** Many requests can hit the same wall at once; the user hears of it once in ten minutes. */
export function notifyAiBudgetExceeded(now = Date.now()) {
  // A dropped call does not move lastAccepted, so a steady stream of failures cannot stretch the
  // silence: after one accepted at 12:00, a call at 12:09 is dropped and one at 12:10 passes.
  if (now - lastAccepted < QUIET_MS) return;
  lastAccepted = now;
  opener.call();
}

const todaysKey = (date = new Date()) =>
  `norvane.aiBudgetGuideShown:${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`;

/** Tells what to do when today's free AI budget is used up. */
export function AiBudgetGuideHost() {
  const { showDialog, dialog } = useAppDialog();

  useEffect(() => {
    async function open() {
      // The mute button writes this same key, even if midnight passes while the dialog is open.
      const key = todaysKey();
      // A failed read counts as not muted.
      if (await keyValue.get(key).catch(() => null)) return;
      showDialog({
        layout: 'list',
        title: '今天的免费 AI 额度满啦',
        icon: 'leaf-outline',
        message:
          '澄屿目前免费开放，AI 成本由开发者个人承担，所以每个账号每天有一份免费额度——今天这份用完了，明天 0 点自动恢复。刷题、复习、记账等核心功能完全不受影响。',
        actions: [
          {
            label: '配置自己的 AI 密钥',
            description: '用自己的模型额度继续，费用与用量都在你的厂商控制台',
            icon: 'key-outline',
            onPress: () => {
              if (navigationRef.isReady()) openDestination({ route: 'AI密钥' });
            },
          },
          {
            label: '今天不再提醒',
            description: '今天先安静用离线功能，明天额度恢复',
            icon: 'moon-outline',
            onPress: () => void keyValue.set(key, '1').catch(() => undefined),
          },
          { label: '知道了', cancel: true },
        ],
      });
    }
    const stops = [opener.set(() => void open()), setAiBudgetExceededHandler(() => notifyAiBudgetExceeded())];
    return () => {
      for (const stop of stops) stop();
    };
  }, [showDialog]);

  return dialog;
}

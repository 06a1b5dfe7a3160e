import { useEffect, useState } from 'react';
import { getByokProfile, setAiEngineChoice, useByokProfile } from '@/ai/byokRuntime';
import type { AppDialogApi } from '@/components/ui';
import type { AiEngineChoice } from '@/contracts/aiEntryAvailability';
import { useBusyAction, useStableCallback } from '@/core/react';
import { useAuth } from '@/session/authContext';

const SWITCHED: Record<AiEngineChoice, { title: string; message: string }> = {
  platform: {
    title: '已切换为用澄屿提供的',
    message: '不用配置，打开就能用，费用由澄屿承担。你填过的密钥仍保留在这台手机上。',
  },
  byok: {
    title: '已切换为用你自己的密钥',
    message: '接下来已支持自带密钥的功能会走你自己的额度。想换回来随时回到这一页。',
  },
};

/** Whose model the account uses, and how the user changes that: by a wish, which a second press makes true. */
export function useEngineChoice({ showDialog, showNotice }: AppDialogApi, showKeySetup: () => void) {
  const { accountId: userId } = useAuth();
  const { profile, loaded, engineChoice: applied } = useByokProfile();
  const [wish, setWish] = useState<AiEngineChoice | null>(null);
  const { busy: switching, run } = useBusyAction();

  const apply = useStableCallback(async (choice: AiEngineChoice, { silent = false } = {}) => {
    if (choice === 'byok' && !getByokProfile()) {
      setWish(null);
      showDialog({
        title: '还没有配置自己的密钥',
        message: '先在下面选择服务商、填入密钥并验证保存。配置完成后再切换，避免界面显示成功、实际仍在使用澄屿额度。',
        tone: 'warning',
        icon: 'key-outline',
        actions: [
          { label: '先用澄屿提供的', tone: 'neutral', cancel: true },
          { label: '去配置密钥', tone: 'primary', icon: 'arrow-down', onPress: showKeySetup },
        ],
      });
      return;
    }
    await run(async () => {
      try {
        await setAiEngineChoice(userId, choice);
        if (!silent) showNotice({ ...SWITCHED[choice], tone: 'success' });
      } catch {
        showNotice({
          title: '没能保存这次切换',
          message: '这台设备的本地存储暂时写不进去。你现在的设置没有被改动，可以稍后再试。',
          tone: 'warning',
        });
      }
      setWish(null);
    });
  });

  // Without a key nothing can run on it. Tried once for each time that this comes up: a store that fails goes on failing.
  const keyless = loaded && !profile && applied === 'byok';
  useEffect(() => {
    if (keyless) void apply('platform', { silent: true });
  }, [keyless, apply]);

  return { applied, pending: wish ?? applied, choose: setWish, switching, apply };
}

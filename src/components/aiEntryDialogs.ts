import { useNavigation } from '@react-navigation/native';
import { useMemo } from 'react';
import type { AppDialogRequest } from '@/components/ui';
import { type AiEntryNotice, type AiEntryResolution, aiEntryNoticeOf } from '@/contracts/aiEntryAvailability';

export const AI_KEY_SETTINGS_ROUTE = 'AI密钥';

export type AiEntryHandlers = {
  showDialog(request: AppDialogRequest): void;
  openKeySettings(): void;
};

export function useAiEntryHandlers(showDialog: AiEntryHandlers['showDialog']): AiEntryHandlers {
  const navigation = useNavigation();
  return useMemo(
    () => ({ showDialog, openKeySettings: () => navigation.navigate(AI_KEY_SETTINGS_ROUTE) }),
    [showDialog, navigation],
  );
}

export function buildAiEntryDialog(notice: AiEntryNotice, { openKeySettings }: AiEntryHandlers): AppDialogRequest {
  const { title, message, primaryActionLabel: label, primaryAction } = notice;
  const toSettings = primaryAction === 'open_ai_key_settings';
  return {
    title,
    message,
    layout: 'buttons',
    icon: toSettings ? 'key-outline' : 'information-circle-outline',
    actions: toSettings
      ? [
          { label: '以后再说', tone: 'neutral', cancel: true },
          { label, tone: 'primary', onPress: openKeySettings },
        ]
      : [{ label, tone: 'primary', cancel: true }],
  };
}

/** Tells why a feature cannot run and what still works. Says nothing about one that can. */
export function showAiEntryNotice(resolution: AiEntryResolution, handlers: AiEntryHandlers): void {
  const notice = aiEntryNoticeOf(resolution);
  if (notice) handlers.showDialog(buildAiEntryDialog(notice, handlers));
}

/** The gate before an AI action: false when the feature cannot run now, which the user has then been told. */
export function runAiEntry(resolution: AiEntryResolution, handlers: AiEntryHandlers): boolean {
  showAiEntryNotice(resolution, handlers);
  return resolution.action.kind === 'run';
}

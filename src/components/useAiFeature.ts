import { useEffect, useRef } from 'react';
import { getAiEntry, useAiEntry } from '@/ai/aiEntries';
import { type AiFeature, aiFailureText, runAiFeature } from '@/ai/aiFeature';
import type { AppDialogApi } from '@/components/ui';
import type { AiEntryKey } from '@/contracts/aiEntryAvailability';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { runAiEntry, showAiEntryNotice, useAiEntryHandlers } from './aiEntryDialogs';

type Start<T> = Pick<AiFeature<T>, 'paths' | 'request' | 'parseResult'> & {
  platform(token: string): Promise<T>;
  /** Heads the notice of a failure; the fallback is read when the failure has no words of its own. */
  failed: { title: string; fallback: string };
};

/**
 * One AI feature of a page, from the press to the result:
 *
 *   const drawing = useAiFeature('notes_diagram', dialog);
 *   const diagram = await drawing.start({
 *     platform: (token) => api.generateNotesDiagram(token, request),
 *     paths: BYOK_FEATURE_PATHS.notesDiagram,
 *     request,
 *     parseResult: parseDiagram,
 *     failed: { title: '图示没有画出来', fallback: '请稍后再试。' },
 *   });
 *   if (diagram) show(diagram);
 */
export function useAiFeature(entry: AiEntryKey, { showDialog, showNotice }: AppDialogApi) {
  const { token, accountId } = useAuth();
  const resolution = useAiEntry(entry);
  const handlers = useAiEntryHandlers(showDialog);
  const { busy, run } = useBusyAction();
  const running = useRef<AbortController>(undefined);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what runs ends with its account, too
  useEffect(() => () => running.current?.abort(), [token]);

  return {
    busy,
    /** For the control: `dimmed`, and `statusLabel` in place of its description where the feature cannot run. */
    resolution,
    /** For the press of a dimmed control. */
    explain: () => showAiEntryNotice(resolution, handlers),

    /** Undefined when there is no result: the user has been told why, or has left. */
    start: <T>({ platform, failed, ...ownKey }: Start<T>): Promise<T | undefined> =>
      run(async () => {
        if (!token || !accountId || !runAiEntry(getAiEntry(entry), handlers)) return undefined;
        running.current = new AbortController();
        const { signal } = running.current;
        const feature = { ...ownKey, entry, token, userId: accountId, signal, platform: () => platform(token) };
        try {
          const result = await runAiFeature(feature);
          return signal.aborted ? undefined : result;
        } catch (error) {
          const message = signal.aborted ? null : aiFailureText(error, failed.fallback);
          if (message) showNotice({ title: failed.title, tone: 'danger', message });
          return undefined;
        }
      }),
  };
}

import { View } from 'react-native';
import { createStore, useStore } from '@/core/signals';
import { LockedWebView } from './LockedWebView';

const LONGEST_MS = 60_000;

type Job = { id: number; html: string; finish(message: string | null): void };

/** The first one is at work; the others wait, since a page takes much memory. */
const jobs = createStore<readonly Job[]>([]);
let lastId = 0;

/** Loads a page where nobody sees it and gives the first message that it posts. */
export function runHiddenPage(html: string): Promise<string> {
  return new Promise((resolve, reject) => {
    lastId += 1;
    const job: Job = {
      id: lastId,
      html,
      finish(message) {
        clearTimeout(timer);
        jobs.set((held) => held.filter((other) => other !== job));
        if (message === null) reject(new Error('The hidden page gave no answer'));
        else resolve(message);
      },
    };
    const timer = setTimeout(() => job.finish(null), LONGEST_MS);
    jobs.set((held) => [...held, job]);
  });
}

/** Stands beside the app. Most of the time there is no page. */
export function HiddenPage() {
  const job = useStore(jobs, (held) => held[0]);
  if (!job) return null;
  const fail = () => job.finish(null);
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      pointerEvents="none"
      style={{ position: 'absolute', width: 1, height: 1, opacity: 0 }}
    >
      <LockedWebView
        key={job.id}
        html={job.html}
        style={{ flex: 1 }}
        onMessage={job.finish}
        onError={fail}
        onProcessGone={fail}
      />
    </View>
  );
}

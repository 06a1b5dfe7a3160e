import { useEffect, useState } from 'react';
import { runWhenIdle } from '@/core/idle';

/** For much that is drawn at once: it comes a few at a time, so that the page can be used meanwhile. */
export function useGrowingCount(total: number, step: number): number {
  const [count, setCount] = useState(step);
  useEffect(() => {
    if (count >= total) return;
    const request = runWhenIdle(() => setCount(count + step));
    return () => request.cancel();
  }, [count, total, step]);
  return count;
}

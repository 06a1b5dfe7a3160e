import { createSlot } from '@/core/signals';

/** Silences everything that is read aloud. Filled once something is: until then the app need not load what reads. */
export const stopSpeech = createSlot<() => Promise<void>>();

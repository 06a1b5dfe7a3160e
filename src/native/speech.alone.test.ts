/*
 * Runs the browser's speech against a fake engine, whose voices and utterances the tests control.
 * The stubs are new for each test, but the state inside the `speech` module carries over.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { speech } from './speech.web';

type Utterance = { text: string; onend(): void; onerror(event: { error: string }): void };

let voices: object[];
let spoken: Utterance[];
/**
 * Must be a local voice, since `speech` leaves out the others.
 */
const VOICE = { name: 'Mandarin', lang: 'cmn', localService: true };
const read = () => speech.speak('心衰', 'zh-CN', 1, '');

beforeEach(() => {
  voices = [VOICE];
  spoken = [];
  const engine = { getVoices: () => voices, cancel() {}, speak: (one: Utterance) => void spoken.push(one) };
  // An event target, because `speech` listens for `voiceschanged`. Nothing sends that event here,
  // so a reading without voices waits out its 1500 ms.
  vi.stubGlobal('speechSynthesis', Object.assign(new EventTarget(), engine));
  vi.stubGlobal(
    'SpeechSynthesisUtterance',
    class {
      constructor(readonly text: string) {}
    },
  );
});

test('voices that come late are found, though the first reading was refused', async () => {
  voices = [];
  expect(await read()).toMatchObject({ accepted: false });
  expect(speech.getState().errorCode).toBe('no_engine_installed');
  voices = [VOICE];
  // `getState` looks for voices again after a refusal, so the error goes without a new reading.
  expect(speech.getState()).toEqual({ mode: 'idle', playing: false, index: 0, count: 0 });
  expect(speech.listEngines()).toHaveLength(1);
});

test('a text that the engine could not read does not pass for read', async () => {
  await read();
  // Neither `canceled` nor `interrupted`, which would count as an ordinary end of the text.
  spoken[0].onerror({ error: 'synthesis-failed' });
  expect(speech.getState()).toMatchObject({ mode: 'idle', playing: false, error: expect.stringContaining('没能读出') });
  // It must not keep the next one from being tried.
  await expect.poll(() => speech.getState().error, { timeout: 5_000 }).toBeUndefined();
});

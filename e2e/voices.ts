import type { Page } from '@playwright/test';
import type { SpeechCoordinator } from '../src/speech/SpeechCoordinator';

type Heard = { text: string; voice?: string; rate: number };
export type Speaking = Window & {
  heard: Heard[];
  /** What sounds now. */
  sounding(): string | null;
  /** Ends it, as if it had been read to its end. */
  finish(): void;
  readAloud(): Promise<SpeechCoordinator>;
};

/** The journeys' browser has no voices, so the page is given an engine that reads until it is told to have finished. */
export async function giveVoices(page: Page) {
  await page.addInitScript(() => {
    const voices = Object.entries({ Afrikaans: 'af', Mandarin: 'cmn', Brian: 'en-US', Alice: 'en-GB' }).map(
      ([name, lang]) => ({ name, lang, localService: true, default: name === 'Afrikaans' }),
    );
    class Utterance {
      onstart?: () => void;
      onend?: () => void;
      onerror?: () => void;
      voice?: { name: string };
      rate = 1;
      constructor(readonly text: string) {}
    }
    let current: Utterance | null = null;
    const heard: Heard[] = [];
    const end = (how: 'onend' | 'onerror') => {
      const ended = current;
      current = null;
      if (ended) setTimeout(() => ended[how]?.());
    };
    const speechSynthesis = Object.assign(new EventTarget(), {
      getVoices: () => voices,
      cancel: () => end('onerror'),
      speak(utterance: Utterance) {
        current = utterance;
        heard.push({ text: utterance.text, voice: utterance.voice?.name, rate: utterance.rate });
      },
    });
    for (const [name, value] of Object.entries({ speechSynthesis, SpeechSynthesisUtterance: Utterance })) {
      Object.defineProperty(window, name, { value });
    }
    Object.assign(window, { heard, sounding: () => current?.text ?? null, finish: () => end('onend') });
  });
}

/** The text that is being read. */
export const sounding = (page: Page) => page.evaluate(() => (window as unknown as Speaking).sounding());
export const finish = (page: Page) => page.evaluate(() => (window as unknown as Speaking).finish());
/** All that was begun, in its order. */
export const heard = (page: Page) => page.evaluate(() => (window as unknown as Speaking).heard);

/*
 * Runs FlashcardSession against a fake speech engine: a reading still waiting for voices must end
 * with its page, and a page opened later must still be able to read.
 */
import { cleanup, fireEvent, screen } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderScreen } from '@/screens/testScreen';
import { FlashcardSession } from './FlashcardSession';

it('reads nothing of a page that was left while the voices were loading', async () => {
  let voices: object[] = [];
  const speak = vi.fn();
  const engine = Object.assign(new EventTarget(), { getVoices: () => voices, cancel() {}, speak });
  vi.stubGlobal('speechSynthesis', engine);
  vi.stubGlobal('SpeechSynthesisUtterance', class {});
  const asked = vi.spyOn(engine, 'addEventListener');
  const cards = [{ id: 'a', deckId: 'deck', kind: 'memory' as const, front: '问题', back: '答案', nextReviewAt: 0 }];
  const open = () =>
    renderScreen(() => (
      <FlashcardSession title="卡片" cards={cards} loading={false} onAssess={vi.fn()} onExit={() => undefined} />
    ));
  const read = async () => fireEvent.click(await screen.findByRole('button', { name: '朗读当前卡片' }));

  open();
  await read();
  // The listener shows that the reading has begun to wait, so the cleanup falls in the middle of
  // that wait.
  await vi.waitFor(() => expect(asked).toHaveBeenCalled());
  cleanup();
  voices = [{ name: 'Mandarin', lang: 'cmn', localService: true }];
  engine.dispatchEvent(new Event('voiceschanged'));
  // Gives a late call to speak time to happen; checked at once, the expectation could pass too
  // early.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(speak).not.toHaveBeenCalled();

  open();
  await read();
  await vi.waitFor(() => expect(speak).toHaveBeenCalledTimes(1));
});

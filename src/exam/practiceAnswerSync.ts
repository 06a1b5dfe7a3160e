import { api } from '@/api';
import type { PracticeAnswerSyncInput, PracticeAnswerSyncResult } from '@/contracts/practiceAnswer';
import type { AccountData } from '@/core/account';
import { keyValue } from '@/native/keyValue';
import { random } from '@/native/random';
import { createPracticeAnswerOutbox } from './practiceAnswerOutbox';

/** The app's one outbox of practice answers. */
export const practiceAnswerSync = createPracticeAnswerOutbox(keyValue, api.syncPracticeAnswer);

export const practiceAnswerData: AccountData = { name: 'practice answers', erase: practiceAnswerSync.erase };

/** Keeps an answer that was given outside a session: on a chat card, in a plan. */
export async function queuePracticeAnswer(
  token: string,
  input: Omit<PracticeAnswerSyncInput, 'clientRequestId'>,
  onComplete?: (reply: PracticeAnswerSyncResult) => void,
) {
  const { userId } = practiceAnswerSync.getSnapshot();
  if (userId === null || !practiceAnswerSync.isActiveToken(token)) throw new Error('practice_session_changed');
  await practiceAnswerSync.enqueue(userId, token, { ...input, clientRequestId: random.uuid() }, onComplete);
}

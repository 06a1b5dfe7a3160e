/*
 * Drives a game through its phases: a session is requested, played, sent back and answered with a
 * settlement. Every outcome lands in the single phase state, which the screen reads to decide what
 * to draw. Both requests take a ticket from the same generation counter and check it after the
 * await, so a late reply can't overwrite a newer phase.
 */
import { useEffect, useState } from 'react';
import { api } from '@/api';
import { isRefusal } from '@/api/errors';
import {
  type GameRoundResult,
  type GameSession,
  type GameSettlement,
  isGameId,
  parseGameSession,
  parseGameSettlementResponse,
} from '@/contracts/games';
import { useGeneration } from '@/core/generation';
import { useStableCallback } from '@/core/react';
import { type CareRecovery, gameRecovery } from '@/pet/careRecovery';
import { useAuth } from '@/session/authContext';

export type GameMode = 'normal' | 'learn';
export type GameShellPhase =
  | { name: 'loading' | 'chooseMode' | 'settling' | 'notenough' }
  | { name: 'playing'; session: GameSession }
  | { name: 'result'; settlement: GameSettlement }
  /** `retry` sends the end of the round once more; without it a new one begins. */
  | { name: 'error'; message: string; recovery: CareRecovery | null; retry?(): void };

const CLOSED = '这个练习暂时打不开～';
/**
 * An Error with an empty message also gets the fallback, because the empty string is falsy.
 */
const wordsOf = (error: unknown, fallback: string) => (error instanceof Error && error.message) || fallback;

/** One round after the other of one game: begun by the server, played here, settled by the server. */
export function useGameShell(gameId: unknown, onRecovery: (recovery: CareRecovery) => void) {
  const { token } = useAuth();
  const [phase, setPhase] = useState<GameShellPhase>({ name: 'loading' });
  const steps = useGeneration(token, gameId);
  const tellRecovery = useStableCallback(onRecovery);

  const start = useStableCallback(async (mode: GameMode) => {
    // Without a token or a known game id nothing is requested; the check also narrows both types
    // for the calls below.
    if (!token || !isGameId(gameId)) return setPhase({ name: 'error', message: CLOSED, recovery: null });
    const isCurrent = steps.next();
    setPhase({ name: 'loading' });
    try {
      const session = parseGameSession(gameId, await api.startGame(token, gameId, mode));
      if (!isCurrent()) return;
      // Content without an enough field counts as enough; only a field that is present and falsy
      // leads to notenough.
      const enough = !('enough' in session.content) || session.content.enough;
      setPhase(enough ? { name: 'playing', session } : { name: 'notenough' });
    } catch (error) {
      if (!isCurrent()) return;
      const recovery = gameRecovery(error);
      setPhase({ name: 'error', message: wordsOf(error, '珀珀现在玩不了，先照顾一下它吧。'), recovery });
      if (recovery) tellRecovery(recovery);
    }
  });

  const begin = useStableCallback(() => {
    // Only catch asks for a mode first. Without a token it goes to start as well, which then shows
    // the closed message.
    if (token && gameId === 'catch') setPhase({ name: 'chooseMode' });
    else void start('normal');
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: another account or another game begins anew
  useEffect(begin, [begin, token, gameId]);

  /** The server settles a round once, so what it earned is not lost with an answer. */
  async function settle(sessionId: string, result: GameRoundResult) {
    if (!token || !isGameId(gameId)) return;
    const isCurrent = steps.next();
    setPhase({ name: 'settling' });
    try {
      const answer = await api.finishGame(token, gameId, { sessionId, ...result });
      const { settlement } = parseGameSettlementResponse(answer);
      // A reply that is no longer current changes nothing on the screen, though the request itself
      // has been made.
      if (isCurrent()) setPhase({ name: 'result', settlement });
    } catch (error) {
      if (!isCurrent()) return;
      const message = wordsOf(error, '结算失败了，本局奖励没能发放。');
      // A refusal gets no retry. After other failures retry sends the same sessionId and result
      // again, so the played round is kept in this closure.
      const retry = isRefusal(error) ? undefined : () => void settle(sessionId, result);
      setPhase({ name: 'error', message, recovery: null, retry });
    }
  }
  return { phase, begin, start, settle };
}

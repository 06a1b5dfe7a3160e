import type { GameCenterSummary, GameRoundResult } from '@/contracts/games';
import { call, seg } from '../call';

/** Starting costs the pet its strength, so it goes to one address alone. A finish may come twice and is settled once. */
export const games = {
  getGames: (token: string) => call<GameCenterSummary>('GET', '/games', token),
  startGame: (token: string, gameId: string, mode = 'normal') =>
    call('POST', `/games/${seg(gameId)}/start`, token, { mode }, { noFallback: true }),
  finishGame: (token: string, gameId: string, result: GameRoundResult & { sessionId: string }) =>
    call('POST', `/games/${seg(gameId)}/finish`, token, result),
};

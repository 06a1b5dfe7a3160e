import { call, seg } from '../call';

export const games = {
  getGames: (token: string) => call('GET', '/games', token),
  startGame: (token: string, gameId: string, mode = 'normal') =>
    call('POST', `/games/${seg(gameId)}/start`, token, { mode }),
  finishGame: (token: string, gameId: string, result: object) =>
    call('POST', `/games/${seg(gameId)}/finish`, token, result),
};

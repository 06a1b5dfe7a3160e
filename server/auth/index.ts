import type { Services } from '../family';
import { consentTables, createAccounts } from './accounts';
import { codeTables, codeTablesWithoutTries, createCodes } from './codes';
import { createGuesses, guessTables, guessTablesByPerson } from './guesses';
import { createTickets, ticketTables } from './tickets';

export const authTables = [
  guessTables + codeTables + ticketTables + consentTables,
  guessTablesByPerson + codeTablesWithoutTries,
];

/** What the account families share. All of it lives in the database, so each may make its own. */
export function createAuth({ db, now, outbox, sessions }: Services) {
  const guesses = createGuesses(db, now);
  return {
    guesses,
    codes: createCodes(db, now, outbox, guesses),
    tickets: createTickets(db, now),
    accounts: createAccounts(db, now, guesses, sessions),
  };
}

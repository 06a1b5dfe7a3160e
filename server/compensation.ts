import type { Db } from './database';
import { createPets } from './pet/record';

/** What each account gets for a maintenance, as its notice promises. */
export const COMPENSATION_COINS = 50;

/** Holds a row while coins are owed, so that a maintenance that ended with a restart is paid for too. */
export const compensationTables = ['CREATE TABLE owed_compensation (maintenance INTEGER PRIMARY KEY);'];

/** Told whether a maintenance is on, it pays everybody once it is over. */
export function createCompensation(db: Db, now: () => number) {
  const pets = createPets(db, now);
  const owe = db.prepare('INSERT OR IGNORE INTO owed_compensation VALUES (1)');
  const settle = db.prepare('DELETE FROM owed_compensation');
  const accounts = db.prepare('SELECT id FROM users').pluck();
  return db.transaction((underMaintenance: boolean) => {
    if (underMaintenance) {
      owe.run();
    } else if (settle.run().changes > 0) {
      for (const userId of accounts.all() as string[]) {
        pets.change(userId, (pet) => {
          pet.coins += COMPENSATION_COINS;
        });
      }
    }
  });
}

/*
 * Stores reports and diagnostics in one table through one shared insert. Ordinary reports carry no
 * campaign and can be sent any number of times, while diagnostics name a campaign and count once
 * per account. That uniqueness also guards the reward, which is paid only when a row was really
 * added.
 */
import { crisisAnswer, findCrisis } from '../ai/safety';
import type { Family } from '../family';
import { choice, text } from '../input';
import { gainExp } from '../pet/care';
import { createPets } from '../pet/record';

const REWARD = { coins: 50, exp: 20 };
/** Collections that say thank you, once per account. */
const CAMPAIGNS = ['experience-2026-09'];
const LOGS = { min: 0, max: 20_000 };

/** What people report, and the thanks for it. */
export default {
  name: 'feedback',
  migrations: [
    `CREATE TABLE feedback (
      ticket INTEGER PRIMARY KEY AUTOINCREMENT,
      user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
      campaign TEXT,
      category TEXT NOT NULL,
      description TEXT NOT NULL,
      platform TEXT NOT NULL,
      app_version TEXT NOT NULL,
      logs TEXT NOT NULL,
      created_at INTEGER NOT NULL,
      UNIQUE (user_id, campaign)
    );`,
  ],
  routes(route, { db, now }) {
    const pets = createPets(db, now);
    // SQLite treats NULLs as distinct in a UNIQUE constraint, so reports with a null campaign
    // never conflict. A second row for the same person and campaign is silently skipped and shows
    // up as 0 changes.
    const add = db.prepare(
      `INSERT INTO feedback (user_id, campaign, category, description, platform, app_version, logs, created_at)
       VALUES (@userId, @campaign, @category, @description, @platform, @appVersion, @logs, @at)
       ON CONFLICT (user_id, campaign) DO NOTHING`,
    );

    route('POST', '/app-feedback', ({ userId, body }) => {
      const category = text(body, 'category', { max: 40 });
      const description = text(body, 'description', { max: 20_000, name: '反馈内容' });
      // The report is saved before its text is checked for a crisis, so it is kept whatever that
      // check finds.
      const { lastInsertRowid } = add.run({
        userId,
        campaign: null,
        category,
        description,
        platform: text(body, 'platform', { max: 60 }),
        appVersion: text(body, 'appVersion', { max: 40 }),
        logs: text(body, 'logs', LOGS),
        at: now(),
      });
      // A report quotes what others have written.
      const crisis = category === 'content_report' ? null : findCrisis(description);
      // The row id doubles as the ticket number, padded to six digits: 42 becomes CY-000042.
      // Crisis fields are added only when something was found.
      return { ticketNo: `CY-${String(lastInsertRowid).padStart(6, '0')}`, ...(crisis && crisisAnswer(crisis)) };
    });

    route('POST', '/app-feedback/diagnostics', ({ userId, body }) => {
      const { changes } = add.run({
        userId,
        campaign: choice(body, 'campaign', CAMPAIGNS),
        category: 'diagnostics',
        description: '',
        platform: text(body, 'platform', { max: 60 }),
        appVersion: text(body, 'appVersion', { max: 40 }),
        logs: text(body, 'logs', LOGS),
        at: now(),
      });
      // Has to return before the pet is changed, or every repeated submission would pay the reward
      // again.
      if (changes === 0) return { alreadySubmitted: true, reward: { coins: 0, exp: 0 } };
      pets.change(userId, (pet) => {
        pet.coins += REWARD.coins;
        gainExp(pet, REWARD.exp);
      });
      return { alreadySubmitted: false, reward: REWARD };
    });
  },
} satisfies Family;

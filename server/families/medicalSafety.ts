import { isMedicalSafetyFeedbackRequest } from '@/contracts/medicalSafetyFeedback';
import { cnDayKey } from '@/core/days';
import { badRequest } from '../errors';
import type { Family } from '../family';

/** Whether answers to medical questions helped. Nobody can tell who has said so. */
export default {
  name: 'medicalSafety',
  migrations: [
    `CREATE TABLE medical_safety_feedback (
      feedback_id TEXT PRIMARY KEY,
      surface TEXT NOT NULL,
      reason TEXT NOT NULL,
      outcome TEXT NOT NULL,
      helpful INTEGER NOT NULL,
      day TEXT NOT NULL
    ) WITHOUT ROWID;`,
  ],
  routes(route, { db, now }) {
    const add = db.prepare('INSERT OR IGNORE INTO medical_safety_feedback VALUES (?, ?, ?, ?, ?, ?)');
    route('POST', '/medical-safety/feedback', ({ body }) => {
      if (!isMedicalSafetyFeedbackRequest(body)) throw badRequest();
      const { feedbackId, surface, reason, outcome, helpful } = body;
      // Only the day is kept: a moment would lead back to the request.
      add.run(feedbackId, surface, reason, outcome, Number(helpful), cnDayKey(now()));
      return { received: true };
    });
  },
} satisfies Family;

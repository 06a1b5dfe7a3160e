/*
 * Offers a fixed set of topics and answers a tapped one from facts about the user.
 */
import { DEFAULT_COMPANION_ACTION_GROUPS } from '@/contracts/companionActions';
import { createFacts } from '../chat/facts';
import { quickReply } from '../chat/quickReplies';
import { notFound } from '../errors';
import type { Family } from '../family';
import { integer, optional, text } from '../input';

/** Talking with the pet by taps. Nothing of it is kept. */
export default {
  name: 'companion',
  routes(route, { db, now }) {
    const factsOf = createFacts(db, now);
    route('GET', '/companion/actions', () => ({ groups: DEFAULT_COMPANION_ACTION_GROUPS }));
    route('POST', '/companion/respond', ({ userId, body }) => {
      // A client that sends no variant gets variant 0; one that is sent must be an integer in
      // range.
      const variant = optional(body, 'variant', () => integer(body, 'variant', 0, Number.MAX_SAFE_INTEGER)) ?? 0;
      const reply = quickReply(text(body, 'action', { max: 64 }), variant, factsOf(userId));
      // Null means that the action has no reply, which is answered as not found.
      if (reply === null) throw notFound('这个话题');
      return { reply };
    });
  },
} satisfies Family;

import type { NotificationRequest } from '@/native/notifications';

/** A phone that keeps the notifications it is given and shows none by itself. */
export function createTestPhone() {
  const held = new Map<string, NotificationRequest>();
  const shown = new Set<string>();
  /** What was asked of it, such as "schedule task-t1-0". */
  const log: string[] = [];
  return {
    held,
    shown,
    log,
    async schedule(request: NotificationRequest) {
      log.push(`schedule ${request.id}`);
      held.set(request.id, request);
    },
    async cancel(id: string) {
      log.push(`cancel ${id}`);
      held.delete(id);
    },
    scheduled: async () => [...held.values()].map(({ data = {}, ...request }) => ({ ...request, data })),
    presented: async () => [...shown].map((id) => ({ id, data: {}, date: 0 })),
    async dismiss(id: string) {
      shown.delete(id);
    },
  };
}

import type { Family } from '../family';
import { appRelease, maintenanceDocument } from '../switches';

/** What the app asks before it knows anything else. */
export default {
  name: 'app',
  routes(route, { switches, now }) {
    route.open('GET', '/health', () => ({ ok: true }));
    // No model runs here, so answers come from rules and say so; people may bring their own key.
    route.open('GET', '/app/config', () => ({
      liveAiDisabled: true,
      byokEnabled: true,
      chatMode: 'curated',
      chatInputEnabled: true,
      appRelease: appRelease(switches),
    }));
    route.open('GET', '/.well-known/norvane-maintenance.json', () => maintenanceDocument(switches, now()));
  },
} satisfies Family;

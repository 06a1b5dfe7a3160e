import type { Family } from '../family';
import { appRelease, maintenanceDocument } from '../switches';

/** What the app asks before it knows anything else. */
export default {
  name: 'app',
  routes(route, { switches, now, model }) {
    route.open('GET', '/health', () => ({ ok: true }));
    // Without a model, answers come from rules and say so; people may bring their own key all the same.
    route.open('GET', '/app/config', () => ({
      liveAiDisabled: !model,
      byokEnabled: true,
      chatMode: model ? 'model' : 'curated',
      chatInputEnabled: true,
      appRelease: appRelease(switches),
    }));
    // No voice is on offer yet. The app tells that from a server that does not answer.
    route.open('GET', '/tts/voice-packs', () => ({ entries: [] }));
    route.open('GET', '/.well-known/norvane-maintenance.json', () => maintenanceDocument(switches, now()));
  },
} satisfies Family;

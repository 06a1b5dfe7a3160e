/*
 * Makes the server act out rare situations by answering requests in a hook that runs ahead of the
 * endpoints. The shared map of switches is read anew on each request, so a change takes effect at
 * once. The checks run from the broadest to the narrowest: maintenance, restart, forced update,
 * then the paths that use AI. The first that applies gives the answer.
 */
import type { FastifyInstance } from 'fastify';
import type { JsonRecord } from '@/core/text';
import { crisisAnswer } from './ai/safety';
import { COMPENSATION_COINS } from './compensation';
import { ApiFailure, aiBudgetExceeded, consentRequired } from './errors';

const MINUTE = 60_000;

/** Situations that a healthy server never shows. Off by default, gone with a restart, switched from this machine only. */
export const SWITCHES = {
  maintenance: '维护中：公告生效，接口暂停',
  restarting: '版本切换中：接口短暂 503',
  forcedUpdate: '要求更新到新版本',
  consentRequired: 'AI 功能要求先授权',
  aiBudgetExceeded: 'AI 额度已用完',
  crisis: 'AI 回复触发危机关怀',
} as const;

export type SwitchName = keyof typeof SWITCHES;
/**
 * The value is the time in milliseconds when the switch went on; being in the map is what makes it
 * active.
 */
export type Switches = Map<SwitchName, number>;

export const switchNames = Object.keys(SWITCHES) as SwitchName[];

export function maintenanceDocument(switches: Switches, now: number) {
  const startedAt = switches.get('maintenance');
  const active = startedAt !== undefined;
  const iso = (ms: number) => new Date(ms).toISOString();
  return {
    active,
    reason: active ? 'scheduled_maintenance' : null,
    message: active ? '珀珀正在陪服务器做例行检查，马上就回来。' : '',
    startedAt: active ? iso(startedAt) : null,
    expectedEndAt: active ? iso(startedAt + 10 * MINUTE) : null,
    updatedAt: iso(now),
    incidentId: active ? `maintenance-${startedAt}` : null,
    compensationCoins: active ? COMPENSATION_COINS : 0,
  };
}

export const appRelease = (switches: Switches) =>
  switches.has('forcedUpdate')
    ? {
        noticeId: `demo-${switches.get('forcedUpdate')}`,
        latestVersion: '99.0.0',
        minimumSupportedVersion: '99.0.0',
        title: '澄屿有新版本啦',
        message: '这是本机演示的强制更新提示。',
        downloadUrl: 'https://example.com/download',
        required: true,
        enforceMinimumVersion: true,
      }
    : null;

/** Paths whose answers a model would write. */
const AI_PATH =
  /^\/(chat\/(send|generate-questions)|memory\/summarize|ai\/)|\/(generate|generate-typed|generate-or-reuse|recap|personalize|ai-draft|ai-summary|proofread|companion-comment|semantic|node\/practice|byok)(\/|$)/;
/** The user's own key is not on the platform's budget. */
const OWN_KEY_PATH = /\/byok\//;

/**
 * Consent comes before budget, so with both on the user is asked for consent first. A path under
 * /byok/ passes the budget check but not the other two.
 */
function aiAnswer(switches: Switches, path: string, reply: { send(body: JsonRecord): unknown }) {
  if (!AI_PATH.test(path)) return;
  if (switches.has('consentRequired')) throw consentRequired();
  if (switches.has('aiBudgetExceeded') && !OWN_KEY_PATH.test(path)) throw aiBudgetExceeded();
  if (!switches.has('crisis')) return;
  reply.send(crisisAnswer('crisis'));
}

/** Lets the switches answer before any endpoint does. */
export function applySwitches(api: FastifyInstance, switches: Switches, now: () => number) {
  api.addHook('onRequest', async (request, reply) => {
    // Without the query, the exact comparisons and the end of the AI_PATH pattern would miss paths
    // such as /health?x=1.
    const path = request.url.split('?')[0];
    if (switches.size === 0 || path.startsWith('/.well-known/')) return;
    if (switches.has('maintenance')) {
      // Returning the reply tells Fastify that the async hook has answered, so the endpoint does
      // not run.
      return reply.code(503).header('Retry-After', '15').send(maintenanceDocument(switches, now()));
    }
    if (switches.has('restarting')) {
      const failure = new ApiFailure(503, '服务器正在切换到新版本。', 'SERVICE_UNAVAILABLE');
      return reply.code(503).headers({ 'Retry-After': '5', 'X-Norvane-Error-Code': failure.code }).send(failure.body);
    }
    // These two paths still answer while every other one gets 426.
    if (switches.has('forcedUpdate') && path !== '/app/config' && path !== '/health') {
      throw new ApiFailure(426, '当前版本太旧了，请更新后继续使用。', 'app_update_required', {
        appRelease: appRelease(switches),
      });
    }
    aiAnswer(switches, path, reply);
  });
}

import { parseAppConfigResponse } from '@/contracts/appConfig';
import { call } from '../call';

export type UsageHeartbeat = { continuousHours?: number; dependencyNotice?: boolean; shouldRemindDuration?: boolean };

/** The server decides about the reward, once for each account and campaign. */
export type DiagnosticFeedbackAnswer = { alreadySubmitted?: boolean; reward?: { coins: number; exp: number } };

export const app = {
  usageHeartbeat: (token: string) => call<UsageHeartbeat>('POST', '/usage/heartbeat', token, {}),
  exportMyData: (token: string) => call('GET', '/me/export', token, undefined, { hint: 60_000 }),
  submitFeedback: (token: string, feedback: object) =>
    call<{ ticketNo: string }>('POST', '/app-feedback', token, feedback),
  submitDiagnosticFeedback: (token: string, report: object) =>
    call<DiagnosticFeedbackAnswer>('POST', '/app-feedback/diagnostics', token, report),
  searchFeaturesSemantically: (token: string, query: string) =>
    call('POST', '/features/search/semantic', token, { query }),
  getTrendingFeatures: (token: string) => call('GET', '/features/trending?limit=8', token),
  recordFeatureEngagement: (token: string, engagement: object) =>
    call('POST', '/features/engagement', token, engagement),

  getAppConfig: async () => parseAppConfigResponse(await call('GET', '/app/config')),
};

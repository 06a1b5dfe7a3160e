import { parseAppConfigResponse } from '@/contracts/appConfig';
import { call } from '../call';

export type UsageHeartbeat = { continuousHours?: number; dependencyNotice?: boolean; shouldRemindDuration?: boolean };

export const app = {
  usageHeartbeat: (token: string) => call<UsageHeartbeat>('POST', '/usage/heartbeat', token, {}),
  getAppConfig: async () => parseAppConfigResponse(await call('GET', '/app/config')),
};

/*
 * Covers the usage heartbeat, device registration and app configuration. The last two pass the raw
 * answer through a contract parser before the caller sees it.
 */
import { parseAppConfigResponse } from '@/contracts/appConfig';
import { call } from '../call';
import { getInstallDeviceIdentity } from '../installIdentity';

export type UsageHeartbeat = { continuousHours?: number; dependencyNotice?: boolean; shouldRemindDuration?: boolean };

export const app = {
  usageHeartbeat: (token: string) => call<UsageHeartbeat>('POST', '/usage/heartbeat', token, {}),
  // The sync contract is loaded only when a device registers. Parser and identity are both awaited
  // before the request, so if either fails nothing is sent.
  registerSyncDevice: async (token: string) => {
    const { parseSyncDeviceRegistrationResponse } = await import('@/contracts/sync');
    const identity = await getInstallDeviceIdentity();
    return parseSyncDeviceRegistrationResponse(await call('POST', '/sync/devices/register', token, identity));
  },
  getAppConfig: async () => parseAppConfigResponse(await call('GET', '/app/config')),
};

/*
 * Builds the learning family from `createLearningApi`, handing in `request` and
 * `getInstallDeviceIdentity`.
 */
import { getInstallDeviceIdentity } from '../installIdentity';
import { createLearningApi } from '../learning';
import { request } from '../request';

export const learning = createLearningApi({ request, getInstallDeviceIdentity });

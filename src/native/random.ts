/*
 * Draws random bytes and ids from expo-crypto, one call for each member.
 */
import * as Crypto from 'expo-crypto';
import type { SecureRandom } from './random.types';

export const random: SecureRandom = {
  bytes: (count) => Crypto.getRandomBytes(count),
  fill: (array) => Crypto.getRandomValues(array),
  uuid: () => Crypto.randomUUID(),
};

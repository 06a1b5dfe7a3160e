import { randomInt } from 'node:crypto';

/** From 0 up to, but not including, 1. */
export const random = () => randomInt(2 ** 32) / 2 ** 32;

import { createStoredValue } from '@/core/storage';
import { keyValue } from './keyValue';

/** Tolerant values in the app's own store. */
export const storedValue = createStoredValue(keyValue);

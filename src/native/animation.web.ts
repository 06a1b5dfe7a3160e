/** A browser has no such driver and would warn about it. */
export const useNativeDriver = false;

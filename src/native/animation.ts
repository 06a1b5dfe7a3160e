/** Animations of opacity and transform run beside the event thread where the platform can do that. */
export const useNativeDriver = true;

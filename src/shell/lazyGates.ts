import { lazyScreen } from '@/components/lazyScreen';

/** What stands before the app. Whoever is signed in already meets none of it, and does not load it. */
export const LoginScreen = lazyScreen(async () => (await import('@/screens/account/LoginScreen')).LoginScreen);
export const ConsentGate = lazyScreen(async () => (await import('@/screens/account/ConsentGate')).ConsentGate);
export const BirthYearGate = lazyScreen(async () => (await import('@/screens/account/BirthYearGate')).BirthYearGate);
export const MissingEmailGate = lazyScreen(
  async () => (await import('@/screens/account/MissingEmailGate')).MissingEmailGate,
);
export const OnboardingScreen = lazyScreen(
  async () => (await import('@/screens/account/OnboardingScreen')).OnboardingScreen,
);

import { aiFailureText } from '@/ai/aiFeature';
import { currentImageRecognitionPlan, recognizeSelectedImages } from '@/ai/imageRecognition';
import { keyValue } from '@/native/keyValue';
import { secureStore } from '@/native/secureStore';
import { navigationRef } from '@/navigation/navigationRef';
import { pendingNavigation } from '@/navigation/pendingNavigation';
import type { Destination } from '@/navigation/quickLinks';
import { TAB_ROUTES } from '@/navigation/routes';
import { markCurrentFeatureGuideSeen } from '@/onboarding/featureGuideSeen';
import { createTokenStore } from '@/session/tokenStore';
import { PRIVACY_CONSENT } from '../account/PrivacyGate';
import { WELCOME_LETTER_SEEN_KEY, WELCOME_LETTER_SEEN_VALUE } from '../account/welcomeLetterSeen';

export type Person = { id: string; token: string };

/** Signs a person in, with everything answered that a new installation and a new account ask once. */
async function signInAs({ id, token }: Person) {
  const tokens = createTokenStore({ secure: secureStore, store: keyValue });
  const isCurrent = () => true;
  await Promise.all([
    keyValue.set(PRIVACY_CONSENT.key, PRIVACY_CONSENT.value),
    keyValue.set(WELCOME_LETTER_SEEN_KEY, WELCOME_LETTER_SEEN_VALUE),
    markCurrentFeatureGuideSeen(id),
    tokens.finishOnboarding(isCurrent),
    tokens.write(token, id, { isCurrent, newAccount: false }),
  ]);
}

/** Writes the open page's route into the document, for whoever waits until the app is open. */
function showRoute() {
  const show = () => {
    document.documentElement.dataset.route = navigationRef.getCurrentRoute()?.name;
  };
  navigationRef.addListener('ready', show);
  navigationRef.addListener('state', show);
}

/** For a journey on an own key while no page reads pictures yet. */
async function readPicture({ id: userId, token }: Person, uri: string) {
  const plan = currentImageRecognitionPlan('describe');
  try {
    return (await recognizeSelectedImages({ plan, uris: [uri], imageConsent: true, token, userId })).text;
  } catch (error) {
    return aiFailureText(error, '');
  }
}

/** For a journey with an audiobook while no page plays one yet. */
const readAloud = async () => (await import('@/speech/SpeechCoordinator')).speechCoordinator;

/**
 * Lets the app begin where the address asks, in development only: `/?screen=记账` opens any page or tab by its route
 * name, `&params={"id":"x"}` with parameters, `&as={"id":…,"token":…}` signed in as that person.
 */
export async function prepareScreen(asked: URLSearchParams) {
  const name = asked.get('screen');
  const params = JSON.parse(asked.get('params') ?? 'null') ?? undefined;
  const isTab = TAB_ROUTES.some((tab) => tab === name);
  pendingNavigation.queueOnboardingDestination(
    (isTab ? { tab: name, params } : { route: name, params }) as Destination,
  );
  showRoute();
  Object.assign(globalThis, { readPicture, readAloud });
  const person = asked.get('as');
  if (person) await signInAs(JSON.parse(person));
}

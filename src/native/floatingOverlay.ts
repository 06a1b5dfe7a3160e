/*
 * Wraps the phone's module in an object that can be called in every build, with or without that
 * module. Calls go straight through; on the way, configuration objects become JSON text, image
 * paths become the app's addresses, and a missing module becomes a fixed answer such as false or
 * null. A screenshot request is announced by an event without data, so a listener has to fetch the
 * request itself.
 */
import { appAddress } from './deviceFolders';
import { optionalModule } from './optionalModule';

/** A screenshot that the user chose to ask about, as the phone keeps it. */
export type ScreenshotAssistantRequest = {
  /**
   * Names the request in the calls that release, claim or finish it, so it has to be kept until
   * then.
   */
  requestId: string;
  mode: string;
  /**
   * The optional fields may be absent, and some may be null as well; they are passed on just as
   * the phone gave them.
   */
  phase?: string;
  /**
   * Can arrive as a number or as text, so convert it before comparing or counting.
   */
  turn?: number | string;
  ownerUserId: string;
  sessionKey: string;
  expiresAt: number;
  /** Readable with `files`. */
  imagePath: string;
  question?: string | null;
  /**
   * Stays text here: whoever reads it has to parse it and be ready for null.
   */
  conversationJson?: string | null;
  planKey?: string | null;
};

/**
 * The module as the phone offers it. Its methods return plain values, not promises, so the caller
 * has the answer at once. It takes configurations as JSON text and names images by the phone's own
 * addresses.
 */
type Phone = {
  hasOverlayPermission(): boolean;
  requestOverlayPermission(): void;
  isBubbleShowing(): boolean;
  hasUsageAccess(): boolean;
  requestUsageAccess(): void;
  openBackgroundCompanionNotificationSettings(): boolean;
  configureRhythm(json: string): boolean;
  /**
   * Optional because a module may be there without this method; the wrapper then answers false, as
   * it does without any module.
   */
  configureReceiptReminders?(json: string): boolean;
  startRhythm(): boolean;
  stopRhythm(): void;
  isRhythmRunning(): boolean;
  showRhythmPreview(): boolean;
  showBubble(): void;
  hideBubble(): void;
  showFocusCountdown(sessionId: string, endsAt: number): void;
  hideFocusCountdown(): void;
  configureBubble(skinId: string, dockDelaySeconds: number, quickActions: readonly string[]): void;
  configureCompanion(motionEnabled: boolean, size: string, opacity: number): void;
  hasScreenshotWatchPermission(): boolean;
  isScreenshotWatchRequested(): boolean;
  isScreenshotWatchReady(): boolean;
  requestScreenshotWatchPermission(): void;
  startScreenshotWatch(): boolean;
  stopScreenshotWatch(): void;
  pauseScreenshotWatch(): void;
  configureScreenshotAssistant(enabled: boolean, position: string): void;
  configureScreenshotAssistantSession(ownerUserId: string, sessionKey: string): void;
  getPendingScreenshotAssistant(): ScreenshotAssistantRequest | null;
  releasePendingScreenshotAssistant(requestId: string): void;
  getInlineScreenshotAssistant(requestId: string): ScreenshotAssistantRequest | null;
  prepareInlineScreenshotConsent(requestId: string, planKey: string, disclosure: string): void;
  claimInlineScreenshotAssistant(requestId: string, planKey: string): boolean;
  finishInlineScreenshotAssistant(requestId: string, state: string, title: string, body: string): void;
  getNativeDiagnostics(): string;
  clearNativeDiagnostics(): void;
  /**
   * The listener gets no argument, so it has to ask for the waiting request, for example with
   * getPendingScreenshotAssistant.
   */
  addListener(event: 'onScreenshotAssistantRequest', listener: () => void): { remove(): void };
};

/**
 * What the pet does outside the app's own screens: the floating pet, the screen rhythm, the focus countdown and the
 * questions about screenshots. One operation per operation of the phone's module; nothing is kept here, since the user
 * and the phone change these things too. Without the module (as in a browser) nothing is permitted, shown or running.
 */
export type FloatingOverlay = Omit<Phone, 'configureRhythm' | 'configureReceiptReminders' | 'addListener'> & {
  /** Whether this build has the module at all. */
  available: boolean;
  /**
   * Takes the object itself, unlike the phone's method. False is also the answer without the
   * module; `available` tells that case apart.
   */
  configureRhythm(document: object): boolean;
  configureReceiptReminders(plans: readonly object[]): boolean;
  /**
   * Has the event's name built in, so callers cannot listen for anything else.
   */
  addScreenshotAssistantRequestListener(listener: () => void): { remove(): void };
};

/**
 * Looked up once, when this module is loaded. If it is null, each `phone?.` below skips its call,
 * and the arguments are not even worked out.
 */
const phone = optionalModule<Phone>('FloatingOverlay');

/**
 * Both getters of requests pass through here, so that imagePath can be read with `files`. The
 * result is a copy, and the phone's object stays unchanged. No request and no module both come out
 * as null.
 */
function withAppAddress(request: ScreenshotAssistantRequest | null | undefined): ScreenshotAssistantRequest | null {
  return request ? { ...request, imagePath: request.imagePath && appAddress(request.imagePath) } : null;
}

export const floatingOverlay: FloatingOverlay = {
  available: phone !== null,
  // Without the module the call gives undefined, which `??` turns into false; a false from the
  // phone passes through unchanged. Errors thrown by the phone are not caught, here or in the
  // operations below.
  hasOverlayPermission: () => phone?.hasOverlayPermission() ?? false,
  // Returns no outcome: ask hasOverlayPermission again later to learn what the user decided.
  requestOverlayPermission: () => phone?.requestOverlayPermission(),
  isBubbleShowing: () => phone?.isBubbleShowing() ?? false,
  hasUsageAccess: () => phone?.hasUsageAccess() ?? false,
  requestUsageAccess: () => phone?.requestUsageAccess(),
  openBackgroundCompanionNotificationSettings: () => phone?.openBackgroundCompanionNotificationSettings() ?? false,
  // The object has to survive JSON: fields that are undefined vanish, dates become text, and an
  // object that contains itself throws.
  configureRhythm: (document) => phone?.configureRhythm(JSON.stringify(document)) ?? false,
  // The second `?.` covers a module without this method, where a plain call would throw.
  configureReceiptReminders: (plans) => phone?.configureReceiptReminders?.(JSON.stringify(plans)) ?? false,
  startRhythm: () => phone?.startRhythm() ?? false,
  stopRhythm: () => phone?.stopRhythm(),
  isRhythmRunning: () => phone?.isRhythmRunning() ?? false,
  showRhythmPreview: () => phone?.showRhythmPreview() ?? false,
  showBubble: () => phone?.showBubble(),
  hideBubble: () => phone?.hideBubble(),
  // No timer runs here: the phone gets the end as a number and does the counting itself.
  showFocusCountdown: (sessionId, endsAt) => phone?.showFocusCountdown(sessionId, endsAt),
  hideFocusCountdown: () => phone?.hideFocusCountdown(),
  configureBubble: (skinId, dockDelaySeconds, quickActions) =>
    phone?.configureBubble(skinId, dockDelaySeconds, quickActions),
  configureCompanion: (motionEnabled, size, opacity) => phone?.configureCompanion(motionEnabled, size, opacity),
  hasScreenshotWatchPermission: () => phone?.hasScreenshotWatchPermission() ?? false,
  isScreenshotWatchRequested: () => phone?.isScreenshotWatchRequested() ?? false,
  isScreenshotWatchReady: () => phone?.isScreenshotWatchReady() ?? false,
  // As with the overlay, the result has to be asked for afterwards, with
  // hasScreenshotWatchPermission.
  requestScreenshotWatchPermission: () => phone?.requestScreenshotWatchPermission(),
  startScreenshotWatch: () => phone?.startScreenshotWatch() ?? false,
  stopScreenshotWatch: () => phone?.stopScreenshotWatch(),
  pauseScreenshotWatch: () => phone?.pauseScreenshotWatch(),
  configureScreenshotAssistant: (enabled, position) => phone?.configureScreenshotAssistant(enabled, position),
  configureScreenshotAssistantSession: (ownerUserId, sessionKey) =>
    phone?.configureScreenshotAssistantSession(ownerUserId, sessionKey),
  // Only reads the request; giving it up is a separate call, releasePendingScreenshotAssistant
  // with its requestId.
  getPendingScreenshotAssistant: () => withAppAddress(phone?.getPendingScreenshotAssistant()),
  releasePendingScreenshotAssistant: (requestId) => phone?.releasePendingScreenshotAssistant(requestId),
  getInlineScreenshotAssistant: (requestId) => withAppAddress(phone?.getInlineScreenshotAssistant(requestId)),
  prepareInlineScreenshotConsent: (requestId, planKey, disclosure) =>
    phone?.prepareInlineScreenshotConsent(requestId, planKey, disclosure),
  // Without the module no claim succeeds, so a caller that goes on only after true does nothing
  // there.
  claimInlineScreenshotAssistant: (requestId, planKey) =>
    phone?.claimInlineScreenshotAssistant(requestId, planKey) ?? false,
  finishInlineScreenshotAssistant: (requestId, state, title, body) =>
    phone?.finishInlineScreenshotAssistant(requestId, state, title, body),
  getNativeDiagnostics: () => phone?.getNativeDiagnostics() ?? '',
  clearNativeDiagnostics: () => phone?.clearNativeDiagnostics(),
  // There is something to remove in every build, so cleaning up needs no check for the module.
  addScreenshotAssistantRequestListener: (listener) =>
    phone?.addListener('onScreenshotAssistantRequest', listener) ?? { remove() {} },
};

/*
 * Offers React Native's native modules to the app through `__turboModuleProxy`. Constants are
 * turned into `getConstants` methods first, modules with behaviour are merged in next, and the
 * remaining names get empty objects. Each lookup wraps the module, so that an unlisted method
 * exists and does nothing. Animations compute no frames: a timer jumps to the end value, with node
 * values and running animations kept in two shared maps.
 */
import type { Loose, World } from './world';

type Size = { width: number; height: number };

/** React Native's own modules, as far as their answers matter. Any other method of theirs does nothing. */
export function installReactNativeModules({ world, enter, after, clear, json, answer }: World, size: Size, log: Loose) {
  const window = { ...size, scale: 3, fontScale: 1 };
  // Keyed by animation id; `end` is the app's callback, and an endless animation has no timer.
  const running = new Map<number, { timer?: number; end: Loose }>();
  const values = new Map<number, number>();
  const no = (tell: (value: boolean) => void) => tell(false);

  const modules: Record<string, Loose> = {
    PlatformConstants: { Version: 34, reactNativeVersion: { major: 0, minor: 86, patch: 0 }, uiMode: 'normal' },
    DeviceInfo: { Dimensions: { window, screen: window }, isEdgeToEdge: true },
    SourceCode: { scriptURL: 'assets://index.android.bundle' },
    I18nManager: { isRTL: false, doLeftAndRightSwapInRTL: true },
    StatusBarManager: { HEIGHT: 24 },
    BlobModule: {},
    UIManager: {},
    AppState: { initialAppState: 'active' },
    RNCSafeAreaContext: {},
  };
  for (const [name, constants] of Object.entries(modules)) modules[name] = { getConstants: () => json(constants) };
  // Added after the loop, which replaces the whole AppState entry.
  modules.AppState.getCurrentAppState = (tell: (state: object) => void) => tell(json({ app_state: 'active' }));

  Object.assign(modules, {
    Appearance: { getColorScheme: () => 'light' },
    AccessibilityInfo: { isReduceMotionEnabled: no, isTouchExplorationEnabled: no, isAccessibilityServiceEnabled: no },
    NativeMicrotasksCxx: { queueMicrotask: (work: () => void) => queueMicrotask(enter(work)) },
    NativeIdleCallbacksCxx: {
      requestIdleCallback: (work: Loose) => after(() => work({ didTimeout: false, timeRemaining: () => 10 })),
      cancelIdleCallback: clear,
    },
    NativeDOMCxx: { linkRootNode: () => ({}) },
    ExceptionsManager: {
      // The caller decides by level what counts as a complaint; a fatal error ranks above a
      // reported one.
      reportException: (report: { message: string; isFatal: boolean }) => log(report.isFatal ? 3 : 2, report.message),
    },
    IntentAndroid: { getInitialURL: () => answer(() => null) },
    DeviceEventManager: { invokeDefaultBackPressHandler: () => log(0, 'The app was left') },
    NativeAnimatedModule: {
      createAnimatedNode: (tag: number, config: { value?: number }) => values.set(tag, config.value ?? 0),
      getValue: (tag: number, tell: (value: number) => void) => tell(values.get(tag) ?? 0),
      startAnimatingNode(id: number, tag: number, config: Loose, end: Loose) {
        const finish = () => {
          values.set(tag, config.toValue ?? 0);
          end(json({ finished: true, value: config.toValue ?? 0 }));
        };
        const endless = config.iterations === -1;
        // Takes 17 ms a frame: 60 frames end after 1020 ms, and a configuration without frames
        // counts as 30, so 510 ms. An endless animation gets no timer and ends only through
        // `stopAnimation`.
        running.set(id, { end, timer: endless ? undefined : after(finish, (config.frames?.length ?? 30) * 17) });
      },
      // Cancels the pending finish and tells the app later that the animation did not finish. An
      // unknown id does no harm, as there is neither a timer nor a callback to use.
      stopAnimation(id: number) {
        const animation = running.get(id);
        running.delete(id);
        clear(animation?.timer);
        after(() => animation?.end(json({ finished: false, value: 0 })));
      },
    },
  });
  const silent = `
    NativeReactNativeFeatureFlagsCxx Networking WebSocketModule KeyboardObserver PermissionsAndroid ImageLoader
    SoundManager Vibration RNSModule RNSVGSvgViewModule RNCWebViewModule`;
  for (const name of silent.trim().split(/\s+/u)) modules[name] = {};

  // Symbols stay undefined; only string names get the method that does nothing.
  const whole = (module: Loose) =>
    new Proxy(module, { get: (own, name) => own[name] ?? (typeof name === 'string' ? () => undefined : undefined) });
  // An unknown name gives null, by which React Native recognises a module that is not there.
  // `hasOwn` keeps inherited names such as `toString` from passing as modules.
  world.__turboModuleProxy = (name: string) => (Object.hasOwn(modules, name) ? whole(modules[name]) : null);
  world.nativeModuleProxy = new Proxy({}, { get: (_, name) => world.__turboModuleProxy(name) });
  world.nativeLoggingHook = (message: string, level: number) => log(level, message);
  world.RN$Bridgeless = true;
  world.RN$LegacyInterop_UIManager_getConstants = () => json({});
  world.RN$LegacyInterop_UIManager_getConstantsForViewManager = () => null;
  world.RN$LegacyInterop_UIManager_getDefaultEventTypes = () => json([]);
}

import { readFileSync } from 'node:fs';
import { inspect } from 'node:util';
import { installExpoModules, readReminders } from './expoModules';
import { installReactNativeModules } from './reactNativeModules';
import { createScreen, type Drawn } from './screen';
import { createWebViews } from './webView';
import { createWorld, type Loose } from './world';

export type PhoneOptions = {
  /** The Android bundle as JavaScript. */
  bundle: string;
  /** The folder of the pictures in the app's package, for a walk that reads them. */
  resources?: string;
  /** Where the phone keeps what the app stores. */
  folder: string;
  /** The server that the phone finds under its own address, as over a cable. */
  server: string;
};

/**
 * Runs the app's real Android code against a phone made of stand-ins: React Native draws, Expo's packages call their
 * native halves, and here is what answers them. Finds what breaks on the phone only, without one.
 */
export function startPhone({ bundle, resources, folder, server }: PhoneOptions) {
  const complaints: string[] = [];
  const complain = (what: unknown) => complaints.push(typeof what === 'string' ? what : inspect(what));
  const parts = createWorld(complain);
  const { world, run, enter, json } = parts;
  const callable: Record<string, () => Loose> = {};
  world.RN$registerCallableModule = (name: string, load: () => Loose) => {
    callable[name] = load;
  };
  const call = (module: string, method: string, ...values: unknown[]) =>
    enter(() => callable[module]()[method](...values.map(json)))();

  const webViews = createWebViews(({ props }, data) =>
    call('RNCWebViewMessagingModule', 'onMessage', {
      messagingModuleName: props.messagingModuleName,
      nativeEvent: { data },
    }),
  );
  const screen = createScreen(parts, complain, webViews.show);
  installReactNativeModules(parts, screen.size, (level: number, message: string) => level >= 2 && complain(message));
  installExpoModules(parts, { folder, resources }, (url) => url.replace(/^http:\/\/127\.0\.0\.1:\d+/u, server));
  enter(() => run(readFileSync(bundle, 'utf8')))();
  call('AppRegistry', 'runApplication', 'main', { rootTag: 1, initialProps: {} });

  async function waitFor<T>(look: () => T | undefined, missing: () => string): Promise<T> {
    for (let tries = 0; tries < 200; tries += 1) {
      const found = look();
      if (found) return found;
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    throw new Error(`${missing()}\n${complaints.join('\n')}`);
  }

  function find(name: string | RegExp, fits: (node: Drawn) => boolean = () => true): Promise<Drawn> {
    const named = (node: Drawn) => {
      const own = screen.nameOf(node);
      return typeof name === 'string' ? own === name : name.test(own);
    };
    return waitFor(
      () => screen.nodes().findLast((node) => fits(node) && named(node)),
      () => `${name} does not show on the phone, but: ${screen.nodes().flatMap(({ props }) => props.text ?? [])}`,
    );
  }
  return {
    complaints,
    find,
    async press(name: string | RegExp) {
      screen.fire(await find(name, ({ props }) => props.onClick || props.accessibilityRole), 'topClick');
    },
    async type(name: string, text: string) {
      screen.fire(await find(name, ({ kind }) => kind.includes('TextInput')), 'topChange', { text, eventCount: 1 });
    },
    /** Waits until this is all that the phone will remind of, whether or not the app runs. */
    async willRemindOf(...wanted: string[]) {
      const held = () => Object.values(readReminders(folder)).map(({ content }) => content.body);
      await waitFor(
        () => held().sort().join() === wanted.sort().join() || undefined,
        () => `The phone is to remind of ${wanted}, but will of ${held()}`,
      );
    },
    back: () => call('RCTDeviceEventEmitter', 'emit', 'hardwareBackPress', null),
    stop() {
      parts.stop();
      void webViews.close();
    },
  };
}

/*
 * Builds the `expo` global of the app's world, whose `modules` table answers the native calls of
 * Expo's packages. The base classes come first, because classes made later in that world extend
 * `expo.SharedObject`; each module is then wrapped in a proxy that makes up absent members on
 * first use. Work done in Node mostly goes back through `answer` and `json`, so the app receives
 * promises and objects of its own world. Secrets, reminders and databases are files under the
 * given folder, so a second start on the same folder finds them again.
 */
import { createHash, randomFillSync, randomUUID } from 'node:crypto';
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { request as send } from 'node:http';
import { basename, join, parse } from 'node:path';
import { pathToFileURL } from 'node:url';
import Database from 'better-sqlite3';
import { expoFiles } from './expoFiles';
import type { Loose, World } from './world';

/** Expo's modules. Files, the database and requests are real; other methods answer null, as if nothing had happened. */
type Places = { folder: string; resources?: string };

/**
 * `reach` turns the address the app asks for into the one really requested. The classes and
 * modules have to be in place before the bundle is evaluated, since packages look up `expo` while
 * they load.
 */
export function installExpoModules(phone: World, { folder, resources }: Places, reach: (url: string) => string) {
  const { world, run, json, bytes, answer } = phone;
  // Evaluated inside the app's world, so prototypes and `instanceof` match what the app sees.
  // Adding or removing a listener stores a new array instead of changing the old one, so an `emit`
  // under way still reaches the listeners it began with, even if one removes itself.
  world.expo = run(`(() => {
    class EventEmitter {
      #listeners = new Map();
      addListener(name, listener) {
        this.#listeners.set(name, [...(this.#listeners.get(name) ?? []), listener]);
        return { remove: () => this.removeListener(name, listener) };
      }
      removeListener(name, listener) {
        this.#listeners.set(name, (this.#listeners.get(name) ?? []).filter((other) => other !== listener));
      }
      removeAllListeners(name) { this.#listeners.delete(name); }
      listenerCount(name) { return this.#listeners.get(name)?.length ?? 0; }
      emit(name, ...values) { for (const listener of this.#listeners.get(name) ?? []) listener(...values); }
    }
    class NativeModule extends EventEmitter {}
    class SharedObject extends EventEmitter { release() {} }
    return { EventEmitter, NativeModule, SharedObject, SharedRef: class extends SharedObject {} };
  })()`);
  const vault = join(folder, 'secrets.json');
  // Read from disk at each call, with a missing file counting as an empty store.
  const secrets = (): Record<string, string> => (existsSync(vault) ? JSON.parse(readFileSync(vault, 'utf8')) : {});
  // Merges the change into what is stored and rewrites the whole file. `JSON.stringify` drops keys
  // whose value is undefined, which is how a deletion works: `{ a: 'x', b: 'y' }` changed by `{ a:
  // undefined }` is written as `{"b":"y"}`.
  const keep = (change: object) => answer(() => writeFileSync(vault, JSON.stringify({ ...secrets(), ...change })));
  const allowed = () => answer(() => json({ granted: true, canAskAgain: true, status: 'granted' }));
  const none = () => answer(() => json([]));

  const modules: Record<string, Loose> = {
    FileSystem: expoFiles(phone, folder, reach),
    ExpoSQLite: database(phone, folder),
    ExpoFetchModule: requests(phone, reach),
    ExpoSecureStore: {
      getValueWithKeyAsync: (key: string) => answer(() => secrets()[key] ?? null),
      // The value comes before the key here, unlike in the two neighbouring methods.
      setValueWithKeyAsync: (value: string, key: string) => keep({ [key]: value }),
      deleteValueWithKeyAsync: (key: string) => keep({ [key]: undefined }),
    },
    ExpoCrypto: {
      getRandomValues: (array: Uint8Array) => randomFillSync(array),
      // Node makes the random bytes, and `bytes` copies them into an array of the app's world.
      getRandomBytes: (count: number) => bytes(randomFillSync(new Uint8Array(count))),
      randomUUID,
      // The target may be a typed array or a bare ArrayBuffer, which has no `buffer` of its own.
      // The new view shares that memory, so `set` writes the 32 bytes of the digest where the app
      // will read them; a target with less room makes it throw.
      digest: (_name: string, into: Uint8Array, data: Uint8Array) =>
        new Uint8Array(into.buffer ?? into).set(createHash('sha256').update(data).digest()),
    },
    ExponentConstants: { manifest: '{}', executionEnvironment: 'bare', systemFonts: json([]) },
    ExpoFontLoader: { getLoadedFonts: () => json([]) },
    ExpoAsset: { downloadAsync: (url: string) => answer(() => (resources ? unpack(url, resources, folder) : url)) },
    ExpoMediaLibraryNext: {
      requestPermissionsAsync: allowed,
      Asset: run('(class extends expo.SharedObject { static async create() {} })'),
    },
    ExpoNotificationPermissionsModule: { getPermissionsAsync: allowed, requestPermissionsAsync: allowed },
    ExpoNotificationScheduler: reminders(phone, folder),
    ExpoNotificationPresenter: { getPresentedNotificationsAsync: none },
    ExpoNotificationsEmitter: { getLastNotificationResponse: () => null },
  };
  const silent = `
    ExpoBlur ExpoClipboard ExpoCryptoAES ExpoDocumentPicker ExpoImageManipulator ExpoLocation ExpoMediaLibrary
    ExpoPrint ExpoSharing ExpoSplashScreen ExpoSystemUI ExponentImagePicker ExpoBadgeModule
    ExpoNotificationCategoriesModule ExpoPushTokenManager ExpoNotificationChannelManager
    ExpoNotificationChannelGroupManager ExpoNotificationsHandlerModule ExpoBackgroundNotificationTasksModule
    NotificationsServerRegistrationModule ExpoApplication`;
  // Has to happen before the wrapping loop below, so that these empty modules become proxies too
  // and get their methods from `missing`.
  for (const name of silent.trim().split(/\s+/u)) modules[name] = {};

  // Makes up a member nobody listed, judged by its name: a capital first letter gives an empty
  // class, anything else a method that resolves to null. Symbols stay undefined, so that the
  // language's own lookups, such as for an iterator, find nothing.
  const missing = (name: string | symbol) => {
    if (typeof name !== 'string') return undefined;
    if (name === 'ViewPrototypes') return {};
    // Modules offer classes beside their methods.
    return /^[A-Z]/u.test(name) ? run('(class extends expo.SharedObject {})') : () => answer(() => null);
  };
  // `Object.entries` takes its list beforehand, so replacing entries inside the loop is harmless.
  // The members are copied onto a NativeModule instance, which gives each module the event methods
  // through its prototype.
  for (const [name, members] of Object.entries(modules)) {
    const module = Object.assign(new world.expo.NativeModule(), members);
    modules[name] = new Proxy(module, {
      get: (own, member) => {
        // A made-up member is stored, so that the next read yields the same function or class; a
        // fresh class at each read would break `instanceof`. Inherited event methods count as
        // present because `in` looks along the prototype chain.
        if (!(member in own)) own[member] = missing(member);
        // Called on the proxy, an event method would throw when it touches `#listeners`, as a
        // proxy does not carry the private fields of its target. Binding to `own` avoids that.
        const value = own[member];
        // The listeners are private to the module itself.
        return typeof value === 'function' && member in world.expo.EventEmitter.prototype ? value.bind(own) : value;
      },
    });
  }
  Object.assign(world.expo, {
    modules,
    getViewConfig: () => json({ validAttributes: {}, directEventTypes: {} }),
    uuidv4: randomUUID,
  });
}

/** What the phone is to remind of, kept like the phone does: also while the app is closed. Nothing of it ever comes. */
function reminders({ json, answer }: World, folder: string) {
  const kept = () => readReminders(folder);
  // Works like the store of secrets: entries are merged by identifier, and one set to undefined
  // vanishes from the file.
  const keep = (change: Record<string, unknown>) =>
    writeFileSync(remindersIn(folder), JSON.stringify({ ...kept(), ...change }));
  return {
    getAllScheduledNotificationsAsync: () => answer(() => json(Object.values(kept()))),
    // Stores a reminder in the shape in which it is listed later: `data` becomes the text
    // `dataString`, and the trigger's `timestamp` becomes `value`. A trigger `{ type: 'date',
    // timestamp: 1000 }` is kept as `{ type: 'date', value: 1000 }`. Scheduling again under the
    // same identifier replaces the earlier reminder.
    scheduleNotificationAsync: (identifier: string, { data, ...content }: Loose, { timestamp, ...trigger }: Loose) =>
      answer(() => {
        const given = { ...content, dataString: JSON.stringify(data) };
        keep({ [identifier]: { identifier, content: given, trigger: { ...trigger, value: timestamp } } });
        return identifier;
      }),
    cancelScheduledNotificationAsync: (identifier: string) => answer(() => keep({ [identifier]: undefined })),
  };
}

const remindersIn = (folder: string) => join(folder, 'reminders.json');
/**
 * Needs only the folder, not a running app, so a test can look at the reminders from outside. The
 * objects belong to Node's world and pass through `json` before the app gets them.
 */
export const readReminders = (folder: string): Record<string, Loose> =>
  existsSync(remindersIn(folder)) ? JSON.parse(readFileSync(remindersIn(folder), 'utf8')) : {};

/** A picture of the package goes by its name alone, and is a file only once it has been copied. */
function unpack(name: string, resources: string, folder: string): string {
  const packed = readdirSync(resources, { recursive: true, encoding: 'utf8' });
  // Compares the bare name without folder and extension, so `cat` matches `drawable-mdpi/cat.png`.
  // If several folders hold the same name, the first one listed is taken; with no match the name
  // goes back unchanged.
  const found = packed.find((path) => parse(path).name === name);
  if (!found) return name;
  // `copyFileSync` makes no folders, so `cache` must exist by now. An earlier copy of the same
  // name is overwritten.
  const copy = join(folder, 'cache', basename(found));
  copyFileSync(join(resources, found), copy);
  return pathToFileURL(copy).href;
}

/** The module behind `expo-sqlite`, on a real database. */
function database({ run, json, answer }: World, at: string) {
  mkdirSync(join(at, 'SQLite'), { recursive: true });
  // The bridge handed to the classes below: their code is evaluated in the app's world and cannot
  // see this function's variables or the Database class.
  const sqlite = {
    answer,
    open: (path: string) => new Database(path),
    prepare: (base: Loose, sql: string) => base.prepare(sql),
    execute(statement: Loose, parameters: object) {
      // Parameters are bound by position. Integer keys come out in ascending order, so `{ 1: 'b',
      // 0: 'a' }` binds a, then b.
      const values = Object.values(parameters);
      // better-sqlite3 throws if `run` is used on a statement that returns rows or `all` on one
      // that does not, so `reader` has to decide.
      if (!statement.reader) return { rows: [], result: statement.run(...values) };
      // `raw` yields each row as an array of column values instead of an object.
      return { rows: statement.raw().all(...values), result: { changes: 0, lastInsertRowid: 0 } };
    },
    // `columns` throws for a statement without rows, hence the empty list.
    names: (statement: Loose) => json(statement.reader ? statement.columns().map(({ name }: Loose) => name) : []),
    // A missing row becomes null, which tells the app that there are no more.
    row: (row: unknown) => json(row ?? null),
  };
  // `prepareAsync` puts the prepared statement onto the NativeStatement it is given, so it must
  // come before `runAsync`, which in turn fills `rows` for the reading methods. All rows are
  // fetched at once: of three, the first returns as `firstRowValues`, a `stepAsync` gives the
  // second, and `getAllAsync` takes the third and leaves none.
  const classes = run(`(sqlite) => ({
    NativeDatabase: class extends expo.SharedObject {
      constructor(path) { super(); this.base = sqlite.open(path); }
      async initAsync() {}
      async isInTransactionAsync() { return this.base.inTransaction; }
      execAsync(sql) { return sqlite.answer(() => void this.base.exec(sql)); }
      prepareAsync(into, sql) { return sqlite.answer(() => { into.statement = sqlite.prepare(this.base, sql); }); }
      async closeAsync() { this.base.close(); }
    },
    NativeStatement: class extends expo.SharedObject {
      runAsync(database, parameters) {
        return sqlite.answer(() => {
          const { rows, result } = sqlite.execute(this.statement, parameters);
          const first = sqlite.row(rows.shift()) ?? [];
          this.rows = rows;
          return { firstRowValues: first, changes: result.changes, lastInsertRowId: Number(result.lastInsertRowid) };
        });
      }
      async stepAsync() { return sqlite.row(this.rows.shift()); }
      async getAllAsync() { return sqlite.row(this.rows.splice(0)); }
      async getColumnNamesAsync() { return sqlite.names(this.statement); }
      async resetAsync() {}
      async finalizeAsync() {}
    },
  })`)(sqlite);
  return { ...classes, defaultDatabaseDirectory: join(at, 'SQLite') };
}

/** The module behind `fetch`, as Expo's packages replace it. */
function requests({ run, json, bytes, answer }: World, to: (url: string) => string) {
  // Settles once the whole body has arrived, and resolves for any HTTP status. A failed connection
  // rejects, and `answer` turns the reason into an Error of the app's world.
  const start = (url: string, init: Loose, body: Uint8Array | null) =>
    answer(
      () =>
        new Promise((resolve, reject) => {
          const headers = Object.fromEntries([...init.headers]);
          const outgoing = send(to(url), { method: init.method, headers }, async (incoming) => {
            const parts: Uint8Array[] = [];
            for await (const part of incoming) parts.push(part);
            const content = Buffer.concat(parts);
            // A header that Node holds as a list, such as `set-cookie`, is joined with commas by
            // `String`.
            const received = Object.entries(incoming.headers).map(([name, value]) => [name, String(value)]);
            resolve({ status: incoming.statusCode, headers: json(received), text: content.toString(), content });
          });
          outgoing.on('error', reject);
          outgoing.end(body ?? undefined);
        }),
    );
  // The request fills `got` on the response passed to its constructor, so status, headers and body
  // can be read only after `start` has resolved.
  return run(`(start, bytes) => ({
    NativeResponse: class extends expo.SharedObject {
      get _rawHeaders() { return this.got.headers; }
      get status() { return this.got.status; }
      async text() { return this.got.text; }
      async arrayBuffer() { return bytes(this.got.content).buffer; }
    },
    NativeRequest: class extends expo.SharedObject {
      constructor(response) { super(); this.response = response; }
      async start(url, init, body) { this.response.got = await start(url, init, body); }
      cancel() {}
    },
  })`)(start, bytes);
}

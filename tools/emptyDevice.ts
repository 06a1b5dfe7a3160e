import { vi } from 'vitest';

/** Test files share a process, so each begins by emptying what the device keeps. */
function emptied(name: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open(name);
    opening.onerror = () => reject(opening.error);
    opening.onsuccess = () => {
      const { result: database } = opening;
      const stores = [...database.objectStoreNames];
      if (stores.length > 0) {
        const change = database.transaction(stores, 'readwrite');
        for (const store of stores) change.objectStore(store).clear();
        change.oncomplete = () => resolve();
      } else resolve();
      database.close();
    };
  });
}

// The last test of another file may have put the phone into another time zone.
vi.unstubAllEnvs();

const databases = (await globalThis.indexedDB?.databases()) ?? [];
await Promise.all(databases.map(({ name }) => name && emptied(name)));

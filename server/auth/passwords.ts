import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { createKeyedQueue } from '@/core/queue';

/** With three passes and 32 MB each, what is recommended today. */
const COST = 2 ** 15;
const PASSES = 3;
/** For servers that only tests use. */
export const CHEAP_PASSWORD_COST = 2 ** 4;
/** Hashes made side by side. More would take the processors from everybody else. */
const AT_ONCE = 2;
const KEY_BYTES = 32;

type Settings = { cost: number; passes: number; salt: Buffer };

function derive(password: string, { cost, passes, salt }: Settings): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    scrypt(password, salt, KEY_BYTES, { N: cost, r: 8, p: passes, maxmem: 256 * cost * 8 }, (error, key) =>
      error ? reject(error) : resolve(key),
    );
  });
}

/** Passwords are kept by a hash that is slow on purpose and has a salt of its own: a stolen file is of little use. */
export function createPasswords(cost = COST) {
  const queue = createKeyedQueue();
  let asked = 0;
  const inTurn = (password: string, settings: Settings) =>
    queue(String(asked++ % AT_ONCE), () => derive(password, settings));

  const write = ({ salt }: Settings, key: Buffer) =>
    ['scrypt', cost, PASSES, salt.toString('base64url'), key.toString('base64url')].join('$');
  const fresh = (): Settings => ({ cost, passes: PASSES, salt: randomBytes(16) });
  const nobody = write(fresh(), randomBytes(KEY_BYTES));

  return {
    async hash(password: string): Promise<string> {
      const settings = fresh();
      return write(settings, await inTurn(password, settings));
    },
    /** Takes as long for an account that does not exist (or has no password) as for a wrong password. */
    async verify(password: string, stored: string | null | undefined): Promise<boolean> {
      const [, storedCost, ...rest] = (stored ?? nobody).split('$');
      const [salt, key] = rest.slice(-2).map((part) => Buffer.from(part, 'base64url'));
      // The first hashes had one pass and did not say so.
      const passes = rest.length === 3 ? Number(rest[0]) : 1;
      const found = await inTurn(password, { cost: Number(storedCost), passes, salt });
      return timingSafeEqual(found, key) && Boolean(stored);
    },
    /** Made at another cost than today's. It can be made anew when its owner next signs in. */
    isDated: (stored: string) => !stored.startsWith(`scrypt$${cost}$${PASSES}$`),
  };
}

export type Passwords = ReturnType<typeof createPasswords>;

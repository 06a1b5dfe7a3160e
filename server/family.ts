import { readdirSync } from 'node:fs';
import { fileURLToPath, pathToFileURL } from 'node:url';
import type { FastifyInstance, FastifyReply, FastifyRequest, HTTPMethods, RouteShorthandOptions } from 'fastify';
import { isRecord, type JsonRecord } from '@/core/text';
import type { Model } from './ai/model';
import type { Passwords } from './auth/passwords';
import type { Db } from './database';
import { badRequest } from './errors';
import { LARGEST_BODY } from './input';
import type { Outbox } from './outbox';
import type { createReceipts } from './receipts';
import type { createSessions } from './sessions';
import type { Switches } from './switches';

/** What a family works with. */
export type Services = {
  db: Db;
  now: () => number;
  sessions: ReturnType<typeof createSessions>;
  passwords: Passwords;
  outbox: Outbox;
  switches: Switches;
  /** Null while live AI is off. */
  model: Model | null;
  artDir: string;
};

export type OpenCall = {
  params: Record<string, string>;
  query: Record<string, string | undefined>;
  body: JsonRecord;
  request: FastifyRequest;
  reply: FastifyReply;
};
export type Call = OpenCall & { userId: string };

type RouteOptions = {
  /** The handler has to wait for something; it then opens its own transactions and keeps no receipt. */
  waits?: boolean;
  /** Marks the stored answer of a repeated write, where its contract tells first and repeated answers apart. */
  replayed?: (answer: unknown) => unknown;
  /** The family recognises repeated writes by its own records. */
  ownReceipts?: boolean;
  /** For writes that don't name themselves: for so many milliseconds the same body is the same write. */
  sameBodyFor?: number;
};

export type Route = {
  /** For signed-in callers. A write is one transaction, applied once per `clientRequestId`. */
  (method: HTTPMethods, path: string, handle: (call: Call) => unknown, options?: RouteOptions): void;
  /** For anyone; the handler opens its own transactions. */
  open(method: HTTPMethods, path: string, handle: (call: OpenCall) => unknown): void;
};

/**
 * One subject of the API: its tables and its routes, in one file of `families/`. The file is found by itself, so that
 * adding a family touches no other. Tables that belong to an account say `REFERENCES users ON DELETE CASCADE`.
 */
export type Family = {
  name: string;
  /** Numbered by their place: only add at the end, never change one that has been released. */
  migrations?: readonly string[];
  routes(route: Route, services: Services): void;
};

export async function loadFamilies(): Promise<Family[]> {
  const folder = fileURLToPath(new URL('./families/', import.meta.url));
  const names = readdirSync(folder)
    .filter((name) => /^[A-Za-z]+\.ts$/.test(name))
    .sort();
  return Promise.all(
    names.map(async (name) => (await import(/* @vite-ignore */ pathToFileURL(folder + name).href)).default as Family),
  );
}

export function createRoute(
  app: FastifyInstance,
  { db, sessions }: Services,
  once: ReturnType<typeof createReceipts>,
): Route {
  const add = (
    method: HTTPMethods,
    url: string,
    handle: (call: OpenCall) => unknown,
    rules: Pick<RouteShorthandOptions, 'bodyLimit' | 'onRequest'> = {},
  ) => {
    app.route({
      method,
      url,
      ...rules,
      handler: async (request, reply) => {
        const body = request.body ?? {};
        if (!isRecord(body)) throw badRequest();
        const answer = await handle({
          params: request.params as Record<string, string>,
          query: request.query as Record<string, string>,
          body,
          request,
          reply,
        });
        // A handler that has sent its answer itself returns the reply, and waiting for that ends when it is sent.
        if (reply.sent) return reply;
        if (answer === undefined && reply.statusCode === 200) reply.code(204);
        return answer;
      },
    });
  };

  const signedIn = (
    method: HTTPMethods,
    path: string,
    handle: (call: Call) => unknown,
    { waits, replayed, ownReceipts, sameBodyFor }: RouteOptions = {},
  ) => {
    const demandUser = ({ headers }: FastifyRequest) => sessions.demandUser(headers.authorization);
    const answer = (call: OpenCall) => {
      // The session can end while the body arrives.
      const userId = demandUser(call.request);
      const known = { ...call, userId };
      if (waits || method === 'GET') return handle(known);
      const name = `${method} ${call.request.url.split('?')[0]}`;
      const write = { userId, route: name, body: call.body, replayed, sameBodyFor };
      return db.transaction(() => (ownReceipts ? handle(known) : once(write, () => handle(known)))).immediate();
    };
    // Nothing of a large body is read for somebody who is not signed in.
    const onRequest = async (request: FastifyRequest) => void demandUser(request);
    add(method, path, answer, { bodyLimit: LARGEST_BODY, onRequest });
  };
  return Object.assign(signedIn, { open: add });
}

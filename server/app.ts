/*
 * Puts the server together and owns its lifetime. `createServer` opens the database, brings its
 * tables up to date, builds the services that the route families share, and registers the routes
 * on the Fastify instance from `createFastify`, which sets the limits, headers and error answers.
 * One `now`, one database and one map of switches are handed around, so what one part changes is
 * seen by the others. Nothing can be reached over the network until `listen`, and `close` has to
 * be called to let go of the timer and the database.
 */
import { randomInt } from 'node:crypto';
import type { AddressInfo } from 'node:net';
import multipart from '@fastify/multipart';
import Fastify, { type FastifyInstance } from 'fastify';
import type { Model } from './ai/model';
import { addTestProvider } from './ai/testProvider';
import { createPasswords } from './auth/passwords';
import { isOwnOrigin, pagePolicy } from './browsers';
import { createClock } from './clock';
import { compensationTables, createCompensation } from './compensation';
import { type Db, migrate, openDatabase } from './database';
import { ApiFailure, badRequest, failureAnswer } from './errors';
import { createRoute, loadFamilies, type Services } from './family';
import { forgetOld } from './forgetting';
import { addLocalPage } from './localPage';
import { createOutbox, outboxTables } from './outbox';
import { createReceipts, receiptTables } from './receipts';
import { accountTables, createSessions } from './sessions';
import { applySwitches, type Switches } from './switches';
import { createFolder, webAppCaching } from './webApp';

export type ServerOptions = {
  /** A folder, or `:memory:` for a server that forgets everything. */
  dataDir?: string;
  webDir?: string;
  artDir?: string;
  /** Without one, live AI is off and rules answer. */
  model?: Model | null;
  now?: () => number;
  /** Tests take a cheaper one. */
  passwordCost?: number;
  /** How long a request may take to arrive. */
  patienceMs?: number;
  /** A proxy stands in front and says who calls. Without it all would count as one machine. */
  behindProxy?: boolean;
  /** Whose pages may read answers, beside the server's own. */
  origins?: readonly string[];
  /** Told about failures that are the server's own fault. */
  report?: (requestId: string, error: unknown) => void;
};

export type Server = {
  app: FastifyInstance;
  db: Db;
  listen(port?: number, host?: string): Promise<string>;
  close(): Promise<void>;
};

const LETTERS = '0123456789abcdefghijklmnopqrstuvwxyz';
const newRequestId = () => `req-${Array.from({ length: 12 }, () => LETTERS[randomInt(LETTERS.length)]).join('')}`;

/** Before anybody has signed in, little is read. */
const SMALL_BODY = 64 * 1024;
const DEEPEST_BODY = 32;

/**
 * Tells whether objects and arrays are nested in more than `than` levels. `{a: {}}` has two: with
 * `than` 1 the inner object is reached at 0 and the answer is true, with 2 it is false. So 32
 * levels pass and 33 are refused.
 */
const isDeeper = (value: unknown, than: number): boolean =>
  typeof value === 'object' &&
  value !== null &&
  (than === 0 || Object.values(value).some((each) => isDeeper(each, than - 1)));

const CORS = {
  'Access-Control-Expose-Headers':
    'ETag, X-Request-Id, X-Server-Duration-Ms, Retry-After, X-Norvane-Error-Code, Content-Disposition',
};
const PREFLIGHT = {
  'Access-Control-Allow-Methods': 'GET, POST, PUT, PATCH, DELETE',
  'Access-Control-Allow-Headers':
    'Authorization, Content-Type, Accept, Cache-Control, If-None-Match, X-App-Version, X-Device-Id, ' +
    'X-Norvane-App-Package, X-Norvane-App-Build, X-Norvane-App-Signer-SHA256, X-Bookkeeping-Avatar-Snapshot',
  'Access-Control-Max-Age': '600',
};

type HttpOptions = Required<Pick<ServerOptions, 'report' | 'patienceMs' | 'origins' | 'behindProxy'>>;

function createFastify({ report, patienceMs, origins, behindProxy }: HttpOptions): FastifyInstance {
  const app = Fastify({
    bodyLimit: SMALL_BODY,
    // One proxy is believed, not what the caller has written before it.
    trustProxy: (_, hop) => behindProxy && hop === 0,
    // Who never finishes a request is not waited for. It takes both limits, and a look now and then.
    requestTimeout: patienceMs,
    http: { headersTimeout: patienceMs / 10, connectionsCheckingInterval: patienceMs / 10 },
    routerOptions: { maxParamLength: 512 },
    requestIdHeader: false,
    genReqId: newRequestId,
    forceCloseConnections: true,
  });
  // Both settings make the parser refuse `__proto__` and `constructor.prototype` keys instead of
  // taking them over. It is fetched here because the parser added below replaces the built-in one
  // and still needs it.
  const readJson = app.getDefaultJsonParser('error', 'error');
  app.removeContentTypeParser('application/json');
  app.addContentTypeParser('application/json', { parseAs: 'string' }, (request, text, done) => {
    // Fastify's own parser refuses an empty body. Here it counts as none, so a request can name
    // the JSON type and send nothing.
    if (text === '') return done(null, undefined);
    readJson(request, text as string, (error, body) =>
      isDeeper(body, DEEPEST_BODY) ? done(badRequest()) : done(error, body),
    );
  });
  const policy = pagePolicy(origins);
  app.addHook('onRequest', async ({ headers: { origin } }, reply) => {
    // A request from an origin that is not allowed still gets its answer, but without this header
    // the browser keeps the page from reading it.
    if (origin && isOwnOrigin(origins, origin)) reply.headers({ 'Access-Control-Allow-Origin': origin, ...CORS });
  });
  app.options('/*', async (_, reply) => reply.code(204).headers(PREFLIGHT).send());
  app.addHook('onSend', async (request, reply) => {
    reply.headers({
      'X-Request-Id': request.id,
      'X-Server-Duration-Ms': Math.round(reply.elapsedTime),
      'X-Content-Type-Options': 'nosniff',
      'X-Frame-Options': 'DENY',
    });
    if (String(reply.getHeader('Content-Type')).startsWith('text/html'))
      reply.header('Content-Security-Policy', policy);
    // Adds to a `Vary` that is already set instead of replacing it: `Accept-Encoding` becomes
    // `Accept-Encoding, Origin`. Caches need it because the CORS headers differ by origin.
    reply.header('Vary', [reply.getHeader('Vary'), 'Origin'].filter(Boolean).join(', '));
    if (!reply.hasHeader('Cache-Control')) reply.header('Cache-Control', 'no-store');
  });
  app.setErrorHandler((error, request, reply) => {
    const { status, body } = failureAnswer(error);
    // The id is the one sent as `X-Request-Id`, so an answer that a caller has seen can be matched
    // with the report.
    if (status === 500) report(request.id, error);
    return reply.code(status).send(body);
  });
  return app;
}

/** The whole local server. It starts to answer with `listen`. */
export async function createServer({
  dataDir = ':memory:',
  webDir = 'dist/web',
  artDir = 'dist/art',
  model = null,
  now: realTime = Date.now,
  passwordCost,
  patienceMs = 5 * 60_000,
  origins = [],
  behindProxy = false,
  report = (requestId, error) => console.error(requestId, error),
}: ServerOptions = {}): Promise<Server> {
  const clock = createClock(realTime);
  const { now } = clock;
  const db = openDatabase(dataDir);
  migrate(db, 'accounts', accountTables);
  migrate(db, 'receipts', receiptTables);
  migrate(db, 'outbox', outboxTables);
  const switches: Switches = new Map();
  const services: Services = {
    db,
    now,
    sessions: createSessions(db, now),
    passwords: createPasswords(passwordCost),
    outbox: createOutbox(db, now),
    switches,
    model,
    artDir,
  };

  const app = createFastify({ report, patienceMs, origins, behindProxy });
  const unknown = () => new ApiFailure(404, '这个接口还没有开放。');
  const sendWebFile = createFolder(webDir, webAppCaching);
  // More exact routes win over the wildcard wherever they are added, so this one catches what is
  // left of the GET requests. A path without a file ends in the same 404 as an unknown interface.
  app.get<{ Params: { '*': string } }>('/*', async (request, reply) => {
    if (await sendWebFile(`/${request.params['*'] || 'index.html'}`, request, reply)) return reply;
    throw unknown();
  });

  const families = await loadFamilies();
  for (const { name, migrations = [] } of families) migrate(db, name, migrations);
  migrate(db, 'compensation', compensationTables);
  const compensate = createCompensation(db, now);
  compensate(false);
  addLocalPage(app, { ...services, clock, compensate });
  addTestProvider(app);
  await app.register(multipart);
  // A scope of its own: hooks that are added to `api` do not reach the web files, the local page
  // or the test provider.
  await app.register(async (api) => {
    applySwitches(api, switches, now);
    const route = createRoute(api, services, createReceipts(db, now));
    for (const family of families) family.routes(route, services);
    api.setNotFoundHandler(() => {
      throw unknown();
    });
  });

  forgetOld(db, now());
  // Unreferenced, so that the timer alone does not keep the process running. It first fires after
  // ten minutes, hence the call before it.
  const forgetting = setInterval(() => forgetOld(db, now()), 10 * 60_000).unref();

  return {
    app,
    db,
    async listen(port = 0, host = '127.0.0.1') {
      await app.listen({ port, host });
      // Port 0 lets the system choose a free port, which is known only after listening.
      const { port: actual } = app.server.address() as AddressInfo;
      return `http://${host === '0.0.0.0' || host === '::' ? '127.0.0.1' : host}:${actual}`;
    },
    async close() {
      clearInterval(forgetting);
      // Requests that are still running may need the database, so it is closed after the app.
      await app.close();
      db.close();
    },
  };
}

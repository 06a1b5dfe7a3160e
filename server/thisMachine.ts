import type { FastifyInstance, FastifyRequest } from 'fastify';
import { ApiFailure } from './errors';
import { LARGEST_BODY } from './input';

const LOOPBACK = /^(127\.|::1$|::ffff:127\.)/;
const LOCAL_NAME = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/i;

/**
 * Someone at this machine, and not a web page of somebody else: no proxy in between, a local host name (a foreign name
 * may be made to point here) and no request that another site's page has sent.
 */
function isAtThisMachine({ socket, headers }: FastifyRequest): boolean {
  const site = headers['sec-fetch-site'];
  const { origin } = headers;
  return (
    LOOPBACK.test(socket.remoteAddress ?? '') &&
    LOCAL_NAME.test(headers.host ?? '') &&
    !headers['x-forwarded-for'] &&
    !headers.forwarded &&
    (origin === undefined || origin === `http://${headers.host}`) &&
    (site === undefined || site === 'same-origin' || site === 'none')
  );
}

/** Routes that answer someone at this machine and nobody else. */
export function forThisMachine(app: FastifyInstance, addRoutes: (local: FastifyInstance) => void) {
  app.register(async (local) => {
    local.addHook('onRequest', async (request, reply) => {
      reply.removeHeader('Access-Control-Allow-Origin');
      if (!isAtThisMachine(request)) throw new ApiFailure(403, '这里只回应运行服务器的电脑。', 'local_only');
    });
    // Here too pictures travel inside JSON.
    local.addHook('onRoute', (route) => {
      route.bodyLimit = LARGEST_BODY;
    });
    addRoutes(local);
  });
}

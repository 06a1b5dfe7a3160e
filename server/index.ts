/*
 * Starts the server from environment variables, prints its address and closes it on SIGINT or
 * SIGTERM. A port that is taken ends the process with a hint and code 1; other listening errors
 * are thrown on.
 */
import { existsSync } from 'node:fs';
import { modelFrom } from './ai/model';
import { createServer } from './app';
import { CHEAP_PASSWORD_COST } from './auth/passwords';
import { readOrigins } from './browsers';

const {
  PORT = '8787',
  HOST = '127.0.0.1',
  DATA_DIR = '.data',
  WEB_DIR = 'dist/web',
  APP_ORIGINS,
  BEHIND_PROXY,
  CHEAP_PASSWORDS,
} = process.env;

const server = await createServer({
  dataDir: DATA_DIR,
  webDir: WEB_DIR,
  model: modelFrom(process.env),
  origins: readOrigins(APP_ORIGINS),
  behindProxy: BEHIND_PROXY === '1',
  passwordCost: CHEAP_PASSWORDS ? CHEAP_PASSWORD_COST : undefined,
});
const address = await server.listen(Number(PORT), HOST).catch((error: NodeJS.ErrnoException) => {
  if (error.code !== 'EADDRINUSE') throw error;
  console.error(`端口 ${PORT} 已经被占用。换一个端口再试：PORT=8788 npm start`);
  process.exit(1);
});

console.log(`${existsSync(`${WEB_DIR}/index.html`) ? '澄屿' : '接口'}  ${address}`);
console.log(`验证码和演示开关  ${address}/local`);

// `once` drops the handler after its first signal, so Node's default can end the process if the
// same signal comes again while `close` still waits.
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, () => void server.close().then(() => process.exit(0)));
}

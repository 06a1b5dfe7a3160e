import { mkdirSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { build } from 'vite';

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url));

/** Makes one text of the script that lays out documents in the phone's hidden page. */
export async function buildPageScript() {
  const built = await build({
    configFile: false,
    logLevel: 'error',
    resolve: { alias: [{ find: /^@\//, replacement: `${here('../src')}/` }] },
    build: {
      write: false,
      target: 'chrome80',
      lib: { entry: here('../src/native/pageScript.web.ts'), formats: ['iife'], name: 'pages' },
    },
  });
  const [{ output }] = [built].flat() as { output: { code: string }[] }[];
  mkdirSync('assets/generated', { recursive: true });
  // It stands in an element of its own, which it must not end.
  const script = output[0].code.replaceAll('</', '<\\/');
  writeFileSync('assets/generated/pageScript.json', `${JSON.stringify({ script })}\n`);
}

/** Keeps the script current with each build of the browser app, which `npm start` makes before anything else. */
export const pageScript = () => ({ name: 'page-script', apply: 'build' as const, config: () => buildPageScript() });

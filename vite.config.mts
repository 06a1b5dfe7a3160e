import { fileURLToPath } from 'node:url';
import react from '@vitejs/plugin-react';
import { transformWithOxc } from 'vite';
import { defineConfig } from 'vitest/config';
import { iconFont } from './tools/iconFont.ts';
import { pageScript } from './tools/pageScript.ts';

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url));
const extensions = ['.web.tsx', '.web.ts', '.web.mjs', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.jsx', '.json'];
const mainFields = ['browser', 'module', 'main'];

/** Some React Native packages ship JSX in plain .js files. */
const jsxInJs = {
  name: 'jsx-in-js',
  enforce: 'pre' as const,
  transform(code: string, id: string) {
    if (!/node_modules\/(@expo|expo|react-native)[^?]*\.js$/.test(id) || !/<[A-Za-z>]/.test(code)) return null;
    return transformWithOxc(code, id, { lang: 'jsx', jsx: { runtime: 'automatic' } });
  },
};

/** The bundle takes their values in the place of their names; what is not set is empty. */
const buildSettings = Object.fromEntries(
  [
    ...['API_URL', 'RETIRED_API_URL', 'WEBSITE_URL', 'AI_KEY_PREFIX'],
    ...['DEEPSEEK', 'QWEN', 'KIMI'].flatMap((provider) => [`${provider}_API_URL`, `${provider}_CONSOLE_URL`]),
  ].map((name) => [`process.env.EXPO_PUBLIC_${name}`, JSON.stringify(process.env[`EXPO_PUBLIC_${name}`] ?? '')]),
);

export default defineConfig(({ mode }) => {
  const development = mode === 'development';
  return {
    plugins: [iconFont(), pageScript(), jsxInJs, development && react()],
    assetsInclude: ['**/*.ttf'],
    resolve: {
      alias: [
        { find: /^react-native$/, replacement: 'react-native-web' },
        { find: /^@\//, replacement: `${here('./src')}/` },
        { find: /^@modules\//, replacement: `${here('./modules')}/` },
        { find: /^@assets\//, replacement: `${here('./assets')}/` },
        // The package's own source: what it ships is CommonJS, which brings all of React Native into the first load, and
        // that of the phone into tests.
        { find: '@shopify/flash-list', replacement: here('./node_modules/@shopify/flash-list/src/FlashList.ts') },
        // Nobody animates a whole list, and these would bring the plain lists into the first load.
        { find: /^\.\/components\/Animated(Flat|Section)List$/, replacement: './components/AnimatedView' },
      ],
      mainFields,
      extensions,
    },
    optimizeDeps: {
      include: ['react-native-web'],
      rolldownOptions: {
        plugins: [{ name: 'jsx-in-js', transform: jsxInJs.transform }],
        moduleTypes: { '.ttf': 'dataurl' as const },
        resolve: { mainFields, extensions },
      },
    },
    define: {
      __DEV__: String(development),
      'process.env.EXPO_OS': '"web"',
      ...buildSettings,
      global: 'globalThis',
    },
    // The local server answers these to its own pages alone, and while one develops, the pages come from here.
    server: {
      proxy: {
        '^/(test-provider|local)(/|$)': {
          target: process.env.EXPO_PUBLIC_API_URL || 'http://127.0.0.1:8787',
          changeOrigin: false,
        },
      },
      // Of this folder everything can be asked for, but never the records of the local server.
      fs: { deny: ['.env', '.env.*', '*.{crt,pem}', '**/.git/**', '**/.data/**'] },
    },
    // The API answers under /assets too, so the built files live in a folder of their own.
    build: {
      outDir: 'dist/web',
      assetsDir: 'web',
      assetsInlineLimit: 2048,
      chunkSizeWarningLimit: 1000,
      rolldownOptions: {
        // The kit has one door; through it comes only what is used.
        treeshake: { moduleSideEffects: [{ test: /\/src\/components\/ui\//, sideEffects: false }] },
        // Packages mark their files "use client" for servers that render React; nothing here does.
        onwarn: (warning, warn) => warning.code !== 'MODULE_LEVEL_DIRECTIVE' && warn(warning),
      },
    },
    test: {
      // Bundles and journeys run beside the tests, so a busy machine may take its time.
      testTimeout: 60_000,
      hookTimeout: 60_000,
      env: { TZ: 'Asia/Shanghai' },
      // Files share a process and what it has loaded: that takes a third of the time. So no test mocks a module, and what
      // needs a process of its own is called `x.alone.test.ts`.
      isolate: false,
      restoreMocks: true,
      unstubGlobals: true,
      unstubEnvs: true,
      projects: [
        {
          extends: true,
          test: {
            name: 'node',
            environment: 'node',
            include: ['{src,server,tools,art,modules}/**/*.test.ts'],
            exclude: ['**/*.alone.test.ts'],
            setupFiles: ['./tools/emptyDevice.ts'],
          },
        },
        {
          extends: true,
          test: { name: 'alone', environment: 'node', include: ['{src,server}/**/*.alone.test.ts'], isolate: true },
        },
        {
          extends: true,
          test: {
            name: 'screens',
            environment: 'jsdom',
            include: ['{src,modules}/**/*.test.tsx', '*.test.tsx'],
            setupFiles: ['./tools/emptyDevice.ts', './tools/testSetup.ts'],
            // Packages that import without extensions or ship JSX need the same treatment as in the bundle.
            server: { deps: { inline: [/react-native/, /@react-navigation/, /@shopify/, /expo/] } },
          },
        },
      ],
    },
  };
});

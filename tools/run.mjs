// One entry for `npm start`, `npm run dev`, `npm test` and `npm run bench`. Plain JavaScript without packages, because on
// a fresh clone it runs before anything is installed.
import { spawn, spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { performance } from 'node:perf_hooks';

const offlineExpo = { EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' };

/** Runs a command to its end and gives its exit code; with `quiet`, its output is kept and shown only on failure. */
function run(command, args, { env, quiet = false } = {}) {
  return new Promise((resolve) => {
    const child = spawn(command, args, {
      stdio: quiet ? ['ignore', 'pipe', 'pipe'] : 'inherit',
      env: { ...process.env, ...env },
    });
    const output = [];
    child.stdout?.on('data', (data) => output.push(data));
    child.stderr?.on('data', (data) => output.push(data));
    child.on('error', (error) => output.push(String(error)));
    child.on('close', (code) => {
      if (code !== 0 && quiet) process.stdout.write(Buffer.concat(output.map((part) => Buffer.from(part))));
      resolve(code ?? 1);
    });
  });
}

async function must(what, command, args, options) {
  if ((await run(command, args, options)) === 0) return;
  console.error(`\n${what}没有成功，上面是它的输出。`);
  process.exit(1);
}

const tool = (name) => join('node_modules', '.bin', name);

function fingerprint(paths) {
  const hash = createHash('sha256');
  const add = (path) => hash.update(path).update(readFileSync(path));
  for (const path of paths.filter(existsSync)) {
    if (!path.endsWith('/')) add(path);
    else
      readdirSync(path, { withFileTypes: true, recursive: true })
        .filter((entry) => entry.isFile() && !join(entry.parentPath, entry.name).includes('assets/generated'))
        .map((entry) => join(entry.parentPath, entry.name))
        .sort()
        .forEach(add);
  }
  return hash.digest('hex');
}

/** Does the work only when one of the sources has changed since it last succeeded. */
async function whenChanged(name, sources, work) {
  const mark = join('.cache', name);
  const now = fingerprint(sources);
  if (existsSync(mark) && readFileSync(mark, 'utf8') === now) return;
  await work();
  mkdirSync(dirname(mark), { recursive: true });
  writeFileSync(mark, now);
}

async function install() {
  const lock = ['package.json', 'package-lock.json', '.npmrc'];
  const npm = (...args) => {
    console.log('正在安装依赖，第一次需要几分钟……');
    return must('安装依赖', 'npm', [...args, '--loglevel=error']);
  };
  if (!existsSync('node_modules')) await npm('ci');
  else await whenChanged('installed', lock, () => npm('install', '--no-save'));
  mkdirSync('.cache', { recursive: true });
  writeFileSync(join('.cache', 'installed'), fingerprint(lock));
}

/** The pictures that the server hands out are drawn, not stored. */
async function drawArt() {
  if (existsSync('art/build.ts')) {
    if (!existsSync('dist/art')) writeMark('art', '');
    const sources = ['art/', 'src/pet/', 'server/content/achievements.json'];
    await whenChanged('art', sources, () => must('画图', tool('tsx'), ['art/build.ts']));
  }
}

function writeMark(name, text) {
  mkdirSync('.cache', { recursive: true });
  writeFileSync(join('.cache', name), text);
}

const webSources = ['src/', 'assets/', 'modules/', 'index.html', 'index.ts', 'App.tsx', 'Root.tsx', 'vite.config.mts'];

/** Users get "web". "journeys" is the development build, in which a journey can open any page. */
const webBuild = (name) => [
  ...['build', '--logLevel', 'warn', '--outDir', `dist/${name}`],
  ...(name === 'journeys' ? ['--mode', 'development'] : []),
];

async function buildWeb(name = 'web') {
  if (!existsSync(`dist/${name}/index.html`)) writeMark(name, '');
  await whenChanged(name, [...webSources, 'package-lock.json'], () => must('构建网页版', tool('vite'), webBuild(name)));
}

function serve(command, args, env) {
  const child = spawn(command, args, { stdio: 'inherit', env: { ...process.env, ...env } });
  for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => child.kill(signal));
  return new Promise((resolve) => {
    child.on('close', resolve);
  });
}

async function start() {
  await install();
  await drawArt();
  await buildWeb();
  process.exitCode = (await serve(tool('tsx'), ['server/index.ts'])) ?? 0;
}

async function dev() {
  await install();
  await drawArt();
  const port = process.env.PORT ?? '8787';
  await Promise.race([
    // The pages come from Vite. The server's last build would only mislead.
    serve(tool('tsx'), ['watch', '--include', 'server/**/*', 'server/index.ts'], {
      PORT: port,
      WEB_DIR: 'dist/none',
      APP_ORIGINS: 'http://localhost:* http://127.0.0.1:*',
    }),
    serve(tool('vite'), [], { EXPO_PUBLIC_API_URL: `http://127.0.0.1:${port}` }),
  ]);
}

const onPath = (name) => spawnSync('which', [name]).status === 0;

/**
 * The journeys need a browser and a font with Chinese characters, and their pictures look better with one for emoji.
 * Where the machine's packages give them, take them.
 */
async function browser() {
  const missing = [
    ...(process.env.CHROMIUM || ['chromium', 'chromium-browser', 'google-chrome'].some(onPath) ? [] : ['chromium']),
    ...(spawnSync('fc-list', [':lang=zh-cn']).stdout?.length ? [] : ['fonts-noto-cjk']),
  ];
  const emoji = existsSync('.cache/emoji') || spawnSync('fc-list', [':lang=und-zsye']).stdout?.length;
  const wanted = [...missing, ...(emoji ? [] : ['fonts-noto-color-emoji'])];
  if (wanted.length === 0) return;
  // Asked for once: without them only pictures suffer.
  writeMark('emoji', '');
  if (onPath('apt-get') && process.getuid?.() === 0) {
    await run('apt-get', ['update', '-qq'], { quiet: true });
    const args = ['install', '-y', '-qq', '--no-install-recommends', ...wanted];
    if ((await run('apt-get', args, { quiet: true, env: { DEBIAN_FRONTEND: 'noninteractive' } })) === 0) return;
  }
  if (missing.length === 0) return;
  console.error(`浏览器测试还缺：${missing.join('、')}。请先装好（例如 sudo apt-get install ${missing.join(' ')}），`);
  console.error('或用环境变量 CHROMIUM 指向一个 Chromium，然后重新运行 npm test。');
  process.exit(1);
}

/** Steps of one lane run one after another, the lanes side by side. */
async function checkLanes(lanes) {
  const results = [];
  const lane = async (steps) => {
    for (const { name, needs, ...step } of steps) {
      if (results.some((result) => needs?.includes(result.name) && !result.passed)) continue;
      const from = performance.now();
      const passed = (await run(step.command, step.args, { env: step.env, quiet: true })) === 0;
      results.push({ name, passed });
      console.log(`${passed ? '✓' : '✗'} ${name} ${((performance.now() - from) / 1000).toFixed(1)} s`);
    }
  };
  await Promise.all(lanes.map(lane));
  return results;
}

const readJson = (path) => (existsSync(path) ? JSON.parse(readFileSync(path, 'utf8')) : {});

/** `npm test src/tasks e2e/wardrobe.spec.ts` checks these alone. */
async function testOnly(paths) {
  const journeys = paths.filter((path) => path.startsWith('e2e'));
  const units = paths.filter((path) => !journeys.includes(path));
  let passed = true;
  if (units.length > 0) passed = (await run(tool('vitest'), ['run', ...units])) === 0;
  if (journeys.length > 0) {
    await Promise.all([buildWeb(), buildWeb('journeys')]);
    passed = (await run(tool('playwright'), ['test', ...journeys])) === 0 && passed;
  }
  process.exitCode = passed ? 0 : 1;
}

async function test(...paths) {
  await install();
  await browser();
  await drawArt();
  if (paths.length > 0) return testOnly(paths);
  const unitReport = '.cache/unit.json';
  const journeyReport = '.cache/journeys.json';
  for (const report of [unitReport, journeyReport]) writeFileSync(report, '{}');
  // What is generated has to exist before the type check and the bundles read it.
  await must('准备图标', tool('tsx'), ['tools/buildIcons.ts']);
  // The lanes build past `buildWeb`, which must not take their build for its own.
  for (const build of ['web', 'journeys']) writeMark(build, '');
  const results = await checkLanes([
    [
      { name: '类型', command: tool('tsc'), args: ['--noEmit', '-p', '.'] },
      { name: '规范', command: tool('biome'), args: ['check', '--error-on-warnings'] },
      {
        name: '单元测试',
        command: tool('vitest'),
        args: ['run', '--reporter=default', '--reporter=json', `--outputFile.json=${unitReport}`],
      },
    ],
    [
      { name: '网页版', command: tool('vite'), args: webBuild('web') },
      { name: '网页开发版', command: tool('vite'), args: webBuild('journeys') },
      { name: '浏览器旅程', needs: ['网页版', '网页开发版'], command: tool('playwright'), args: ['test'] },
    ],
    [
      {
        name: 'Android 包',
        command: tool('expo'),
        args: ['export', '-p', 'android', '--output-dir', 'dist/android'],
        env: offlineExpo,
      },
      {
        name: '手机脚本',
        command: tool('expo'),
        args: ['export', '-p', 'android', '--output-dir', 'dist/phone', '--no-bytecode', '--no-minify'],
        env: offlineExpo,
      },
      { name: '手机旅程', needs: ['手机脚本'], command: tool('tsx'), args: ['tools/phone/walk.ts'] },
      {
        name: '手机组件页',
        command: tool('expo'),
        args: [
          ...['export:embed', '--platform', 'android', '--dev', 'false', '--minify', 'false'],
          ...['--entry-file', 'tools/phone/kit.ts', '--assets-dest', 'dist/phoneKit/res'],
          ...['--bundle-output', 'dist/phoneKit/index.js'],
        ],
        env: offlineExpo,
      },
      { name: '手机分享图', needs: ['手机组件页'], command: tool('tsx'), args: ['tools/phone/walkCard.ts'] },
    ],
  ]);
  const unit = readJson(unitReport);
  const journeys = readJson(journeyReport).stats ?? {};
  const failedSteps = results.filter((result) => !result.passed).length;
  const passed = (unit.numPassedTests ?? 0) + (journeys.expected ?? 0) + (journeys.flaky ?? 0);
  if (journeys.flaky) console.log(`${journeys.flaky} 段旅程走了两次才通`);
  const failed = (unit.numFailedTests ?? 0) + (journeys.unexpected ?? 0);
  console.log(`${passed} passed, ${Math.max(failed, failedSteps)} failed`);
  process.exitCode = failedSteps > 0 || passed === 0 ? 1 : 0;
}

async function bench() {
  await install();
  await browser();
  await drawArt();
  await buildWeb();
  process.exitCode = await run(tool('tsx'), ['tools/bench.ts']);
}

const [name, ...parameters] = process.argv.slice(2);
const command = { start, dev, test, bench }[name];
if (!command) throw new Error(`Unknown command ${name}`);
await command(...parameters);

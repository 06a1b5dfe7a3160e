/*
 * Times the web build that an `AppServer` hands out, in a Chromium whose CPU is slowed for most
 * steps, and prints the figures as it goes. The steps run from top to bottom over one page, one
 * account and one database, so their order matters: the sign-in serves what follows it, and the
 * rows that the long list and the long chat put in are still there for the later steps. The
 * request benchmark comes last, once browser and server are gone.
 */
import { execFileSync } from 'node:child_process';
import { brotliCompressSync } from 'node:zlib';
import { type CDPSession, chromium, type Page } from '@playwright/test';
import { passFirstPages, signIn, tab } from '../e2e/app';
import { AppServer } from './appServer';
import { timeLongTalk } from './benchChat';
import { timeLongList } from './benchPlans';
import { timeFullWeek } from './benchSchedule';

const SLOWDOWN = 4;
const LOADS = 5;
const IDLE_MS = 4_000;
const TABS = ['聊天', '足迹', '计划', '学习', '搭子'];

/**
 * For an even count this is the upper of the two middle values: ten tab switches give index 5, the
 * sixth smallest.
 */
const median = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];
const percentile95 = (values: number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length * 0.95)];
const say = (what: string, value: string) => console.log(`${what.padEnd(20, '　')} ${value}`);

function browserPath() {
  return process.env.CHROMIUM ?? execFileSync('which', ['chromium'], { encoding: 'utf8' }).trim();
}

/** Counts what a page has loaded until it is asked, compressed as on its way. */
function weigh(page: Page) {
  const sizes: Promise<number>[] = [];
  page.on('response', (response) => {
    if (response.request().resourceType() === 'fetch') return;
    sizes.push(
      response.body().then(
        (body) => brotliCompressSync(body).length,
        () => 0,
      ),
    );
  });
  // Each call adds up whatever has been seen since the start, so a later result includes the
  // earlier one and the caller has to subtract. A body that cannot be read counts as 0.
  return async () => (await Promise.all([...sizes])).reduce((sum, size) => sum + size, 0);
}

async function heapMb(session: CDPSession) {
  // Garbage goes first, so that the figure is what the page still holds on to.
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = (await session.send('Runtime.getHeapUsage')) as { usedSize: number };
  return usedSize / 1024 / 1024;
}

async function timeServer(address: string, token: string) {
  const times: number[] = [];
  for (let count = 0; count < 1000; count++) {
    const start = performance.now();
    const response = await fetch(`${address}/${count % 2 ? 'tasks' : 'pet'}`, {
      headers: { Authorization: `Bearer ${token}` },
    });
    // The clock stops after the whole body, not at the headers.
    await response.arrayBuffer();
    times.push(performance.now() - start);
  }
  return times;
}

const server = new AppServer();
await server.start();
const browser = await chromium.launch({ executablePath: browserPath() });
try {
  const context = await browser.newContext({
    baseURL: server.address,
    viewport: { width: 390, height: 844 },
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
  });
  const page = await context.newPage();
  const session = await context.newCDPSession(page);

  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  const firstStart = performance.now();
  // `commit` returns before the page is ready, so it is the wait for the button that ends the
  // measured time.
  await page.goto('/', { waitUntil: 'commit' });
  await page.getByRole('button', { name: '同意并继续' }).waitFor();
  say('第一屏（隐私说明）', `${Math.round(performance.now() - firstStart)} ms（CPU 慢 ${SLOWDOWN} 倍）`);

  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  const { name, password, token } = await server.signUp();
  // `signUp` leaves the account without a contact; this fills in a phone directly, with no code to
  // request. Having no WHERE, it changes every row of `users`.
  server.edit("UPDATE users SET phone = '13800138000'");
  await passFirstPages(page);
  await signIn(page, name, password);
  await tab(page, '搭子').waitFor();
  await session.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });

  const times: number[] = [];
  for (let load = 0; load < LOADS; load++) {
    const start = performance.now();
    await page.reload({ waitUntil: 'commit' });
    await tab(page, '搭子').waitFor();
    times.push(performance.now() - start);
  }
  say('冷启动到登录后的主页', `${Math.round(median(times))} ms（CPU 慢 ${SLOWDOWN} 倍）`);
  const homeWeight = weigh(page);
  await page.reload({ waitUntil: 'load' });
  const toStart = await homeWeight();
  // The home page's pictures, and what may be needed next, come after it.
  await page.waitForTimeout(IDLE_MS);
  // This total still includes `toStart`: 900 KB after 700 KB would mean that 200 KB came later.
  const withHome = await homeWeight();
  const kb = (bytes: number) => `${(bytes / 1024).toFixed(0)} KB`;
  say('启动所需的加载量（压缩后）', `${kb(toStart)}，主页的图片和空闲时预取的部分另有 ${kb(withHome - toStart)}`);

  const tabTimes: number[] = [];
  for (const name of [...TABS, ...TABS]) {
    const target = tab(page, name);
    await target.waitFor();
    tabTimes.push(
      await target.evaluate(
        (element) =>
          new Promise<number>((resolve) => {
            // Timed inside the page, so that the way between this process and the browser does not
            // count. The callback below runs just before the next frame is drawn.
            const start = performance.now();
            (element as HTMLElement).click();
            requestAnimationFrame(() => resolve(performance.now() - start));
          }),
      ),
    );
  }
  say('切换标签到下一帧（中位数）', `${median(tabTimes).toFixed(0)} ms（CPU 慢 ${SLOWDOWN} 倍）`);
  say('走过主要页面后的内存', `${(await heapMb(session)).toFixed(1)} MB`);

  const { plans, shownMs, frames } = await timeLongList(page, server);
  say(`${plans} 条计划，数据到达后显示`, `${Math.round(shownMs)} ms（CPU 慢 ${SLOWDOWN} 倍）`);
  say('滚动时每帧', `中位数 ${median(frames).toFixed(0)} ms，95% 在 ${percentile95(frames).toFixed(0)} ms 内`);
  const talk = await timeLongTalk(page, server);
  say(`${talk.messages} 条聊天，数据到达后显示`, `${Math.round(talk.shownMs)} ms（CPU 慢 ${SLOWDOWN} 倍）`);
  say('在聊天里每打一个字', `中位数 ${median(talk.letters).toFixed(0)} ms（CPU 慢 ${SLOWDOWN} 倍）`);
  await session.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  const week = await timeFullWeek(page, server, token);
  say(`${week.lessons} 项日程，数据到达后显示`, `${Math.round(median(week.times))} ms`);

  const served = await timeServer(server.address, token);
  say('服务器应答', `中位数 ${median(served).toFixed(2)} ms，95% 在 ${percentile95(served).toFixed(2)} ms 内`);
} finally {
  await browser.close();
  await server.remove();
}
// Imported here and not at the top, since that module measures as soon as it loads and would
// otherwise run first.
await import('./benchRequests');

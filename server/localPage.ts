/*
 * Serves a small page for trying the app on one machine, with the JSON routes it calls. The page
 * polls the outbox for messages and posts each change of a checkbox to the switches route, which
 * answers with the state of all switches. The outbox, switches and clock are passed in and shared
 * with the caller, so a change made here acts on the same objects the caller holds. The clock has
 * a route but no control on the page.
 */
import type { FastifyInstance } from 'fastify';
import { TEST_KEYS } from './ai/testProvider';
import type { Clock } from './clock';
import { choice, flag, record, time } from './input';
import type { Outbox } from './outbox';
import { SWITCHES, type Switches, switchNames } from './switches';
import { forThisMachine } from './thisMachine';

/** The codes that would have been sent, the demo switches, and the clock. */
export function addLocalPage(
  app: FastifyInstance,
  {
    outbox,
    switches,
    clock,
    compensate,
  }: { outbox: Outbox; switches: Switches; clock: Clock; compensate(underMaintenance: boolean): void },
) {
  forThisMachine(app, (local) => {
    // Lists every known switch with true or false, since the page sets all its checkboxes from
    // this answer.
    const state = () => Object.fromEntries(switchNames.map((name) => [name, switches.has(name)]));
    local.get('/local', async (_, reply) => reply.type('text/html; charset=utf-8').send(PAGE));
    local.get('/local/outbox', async () => ({ messages: outbox.recent() }));
    local.get('/local/switches', async () => ({ switches: state() }));
    local.post('/local/switches', async ({ body }) => {
      const change = record(body);
      const name = choice(change, 'name', switchNames);
      // A switch is on while it has an entry, and the entry holds the time at which it was turned
      // on. Turning it on again replaces that time.
      if (flag(change, 'on')) switches.set(name, clock.now());
      else switches.delete(name);
      // Called after the change, so it is told the new state. It runs for any switch, also when
      // maintenance stayed as it was.
      compensate(switches.has('maintenance'));
      return { switches: state() };
    });
    local.post('/local/clock', async ({ body }) => {
      // The time is read from the body before the clock moves, and the answer gives what the clock
      // says afterwards.
      clock.moveTo(time(record(body), 'now'));
      return { now: clock.now() };
    });
  });
}

/**
 * Built once, when the module loads, so keys and switch labels are fixed from then on, while
 * messages and checkbox states are fetched by the script. The script joins its strings with +
 * because a placeholder inside this template would be filled in on the server. Messages are set
 * through textContent, so markup in them shows as plain text. They are fetched again every two
 * seconds; the switches only at the start and after a change.
 */
const PAGE = `<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>澄屿 · 本机信箱</title>
<link rel="icon" href="data:,">
<style>
  body { font: 16px/1.6 system-ui, sans-serif; max-width: 42rem; margin: 0 auto; padding: 2rem 1.25rem; color: #3b2f23; background: #fffaf2; accent-color: #2f8a68 }
  h1 { font-size: 1.5rem } h2 { font-size: 1.1rem; margin-top: 2.5rem }
  p { color: #75654f }
  ul { list-style: none; padding: 0 }
  li { background: #fff; border: 1px solid #f0e2cc; border-radius: 14px; padding: .9rem 1.1rem; margin: .6rem 0 }
  b { font-size: 1.6rem; letter-spacing: .18em; display: block; user-select: all }
  small { color: #75654f }
  code { user-select: all; overflow-wrap: anywhere }
  label { display: flex; gap: .6rem; padding: .35rem 0 }
</style>
<h1>本机信箱</h1>
<p>澄屿在这台电脑上不会真的发短信和邮件。验证码送到这里，只有在这台电脑上能看到。</p>
<ul id="messages"></ul>
<h2>测试密钥</h2>
<p>在「设置 → AI 密钥」里填一个，就能试用自带密钥，不需要真的模型服务。</p>
<ul>${TEST_KEYS.map(({ key, means }) => `<li><code>${key}</code><br><small>${means}</small></li>`).join('')}</ul>
<h2>演示开关</h2>
<p>用来查看平时遇不到的画面，重启服务器后全部关闭。</p>
<form>${switchNames.map((name) => `<label><input type="checkbox" name="${name}">${SWITCHES[name]}</label>`).join('')}</form>
<script type="module">
  const list = document.getElementById('messages');
  const line = (tag, text) => Object.assign(document.createElement(tag), { textContent: text });
  async function refresh() {
    const { messages } = await (await fetch('/local/outbox')).json();
    list.replaceChildren(...messages.map((message) => {
      const item = document.createElement('li');
      const when = new Date(message.createdAt).toLocaleTimeString('zh-CN');
      if (message.code) item.append(line('b', message.code));
      item.append(line('div', message.text), line('small', message.target + ' · ' + when));
      return item;
    }));
    if (!messages.length) list.append(line('li', '还没有消息。在应用里获取一次验证码试试。'));
  }
  const boxes = [...document.querySelectorAll('input')];
  const show = async (answer) => {
    const { switches } = await (await answer).json();
    for (const box of boxes) box.checked = switches[box.name];
  };
  for (const box of boxes) box.onchange = () => show(fetch('/local/switches', {
    method: 'POST', headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ name: box.name, on: box.checked }),
  }));
  show(fetch('/local/switches'));
  refresh();
  setInterval(refresh, 2000);
</script>
</html>`;

/*
 * Drives two starts of the app on one temporary folder against a local server. The first signs up
 * and changes the look; the second checks that the look was kept, saves a plan and signs out. Each
 * step waits for its target to show, so the steps must follow the order of the screens.
 */
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { AppServer } from '../appServer';
import { startPhone } from './phone';

/** A new person's first minutes on a phone. Fails at the first step that does not come, or when the app complained. */
const scripts = join(process.argv[2] ?? 'dist/phone', '_expo/static/js/android');
const [script] = readdirSync(scripts).filter((name) => name.endsWith('.js'));
const folder = mkdtempSync(join(tmpdir(), 'norvane-phone-'));
const server = new AppServer();
const number = '13800138000';
/**
 * Declared outside the `try`, so that the check after the cleanup can read it.
 */
let complaints: string[] = [];

try {
  await server.start();
  const options = { bundle: join(scripts, script), folder, server: server.address };
  let phone = startPhone(options);
  // This is the phone's own array, so later complaints of the first start appear in it too.
  ({ complaints } = phone);
  await phone.press('同意并继续');
  await phone.press('开始使用澄屿');
  await phone.type('手机号', number);
  await phone.press('获取短信验证码');
  await phone.find(/已发送到/u);
  // The code is asked for only after the app has shown that it was sent.
  await phone.type('短信验证码', await server.codeFor(number));
  await phone.press('验证并继续');
  await phone.type('昵称', '小满');
  await phone.press('选择出生年月');
  await phone.press('2001年');
  await phone.press('确定');
  await phone.press(/^我已阅读并同意/u);
  await phone.press('我已年满 18 周岁');
  await phone.press('创建账号');
  await phone.press('先看看搭子主页');
  await phone.press('打开珀珀衣柜：装扮与色系');
  await phone.press('预览奶黄初芽');
  await phone.press('换上奶黄初芽');
  await phone.press('知道了');
  phone.back();
  await phone.find('摸摸珀珀的头');
  phone.stop();

  // The same folder makes this a restart of the same phone, not a new one.
  phone = startPhone(options);
  await phone.press('打开珀珀衣柜：装扮与色系');
  await phone.press('预览奶黄初芽');
  await phone.find('奶黄初芽已穿戴');
  phone.back();

  await phone.press(/^计划/u);
  await phone.press('新建计划、倒数日或纪念日');
  await phone.type('要做什么？', '交实验报告');
  await phone.press('保存');
  await phone.willRemindOf('交实验报告');
  await phone.press(/^搭子/u);
  await phone.press(/的个人设置$/u);
  await phone.press(/^账号/u);
  await phone.press(/^退出当前账号/u);
  await phone.press('退出登录');
  // With nothing wanted, this waits until signing out has removed the reminder saved above.
  await phone.willRemindOf();
  phone.stop();
  complaints.push(...phone.complaints);
} finally {
  // Cleans up after a failed step too; the error still goes on afterwards.
  await server.remove();
  rmSync(folder, { recursive: true, force: true });
}
if (complaints.length > 0) throw new Error(complaints.join('\n'));
console.log('1 journey passed');
// Ends the process even if something still holds it open.
process.exit();

/*
 * Walks a person through the ways into the app: phone, e-mail code, address with password, reset
 * of a forgotten password, and the steps that can stand between sign-in and the first screen. The
 * page is driven by visible Chinese labels, while the server fixture supplies accounts, one-time
 * codes and direct database edits. Order matters throughout: the first pages are passed before a
 * sign-in form is used, and a code is read only after the page has asked for it.
 */
import {
  agreeAndCreate,
  arrive,
  chooseBirthMonth,
  createAccount,
  expect,
  passFirstPages,
  quickLink,
  signIn,
  tab,
  test,
} from './app';

test.use({ build: 'web' });

test('a new person comes in by phone, walks the tabs and is known again tomorrow', async ({ page, server }) => {
  await arrive(page, server);
  // 搭子 comes last on purpose of the check below: for the first four names 衣柜 must be hidden, and
  // only on the fifth pass must it be visible again.
  for (const name of ['聊天', '足迹', '计划', '学习', '搭子']) {
    await tab(page, name).click();
    await expect(tab(page, name)).toHaveAttribute('aria-selected', 'true');
    // What the home page offers is out of sight, and so out of reach for the keyboard.
    await expect(page.getByText('衣柜', { exact: true })).toBeVisible({ visible: name === '搭子' });
  }
  // No sign-in step stands between this link and the heading, so the session that arrive left
  // behind must still hold.
  await page.goto(quickLink('achievements'));
  await expect(page.getByRole('heading', { name: '成就图鉴' })).toBeVisible();
});

test('back closes what lies on top, then leads one page back', async ({ page, server }) => {
  // Opened by the first press of all.
  await page.goto('/');
  // The dialog has to count as a step of the browser history. Otherwise goBack would leave the
  // page instead of closing it.
  await page.getByRole('link', { name: '《隐私政策》' }).click();
  await expect(page.getByRole('dialog')).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('dialog')).toBeHidden();

  await arrive(page, server);
  await tab(page, '学习').click();
  // The plain click selects the tab; holding the button down for 800 ms on the tab then opens the
  // choice of shortcuts.
  await tab(page, '学习').click({ delay: 800 });
  const choice = page.getByRole('dialog', { name: '底部常用功能' });
  await expect(choice).toBeVisible();
  // Two steps back are taken one at a time: the first closes the dialog and leaves 学习 selected,
  // the second returns to 搭子.
  await page.goBack();
  await expect(choice).toBeHidden();
  await expect(tab(page, '学习')).toHaveAttribute('aria-selected', 'true');
  await page.goBack();
  await expect(tab(page, '搭子')).toHaveAttribute('aria-selected', 'true');
});

test('a new person comes in by e-mail', async ({ page, server }) => {
  await page.goto('/');
  await passFirstPages(page);
  await page.getByRole('tab', { name: '邮箱' }).click();
  await page.getByRole('textbox', { name: '账号邮箱' }).fill('xiaoman@example.com');
  await page.getByRole('button', { name: '获取邮箱登录验证码' }).click();
  // The button turns into a countdown such as 59s or 59 秒. Waiting for it keeps the code from
  // being looked up straight after the click.
  await expect(page.getByRole('button', { name: /\d+ ?[s秒]/u })).toBeVisible();
  await page.getByRole('textbox', { name: '邮箱验证码' }).fill(await server.codeFor('xiaoman@example.com'));
  await page.getByRole('button', { name: '验证并继续' }).click();
  await createAccount(page);
  await expect(page.getByRole('heading', { name: '你想先用澄屿做什么？' })).toBeVisible();
});

test('a new person comes in with an address and a password', async ({ page, server }) => {
  await page.goto('/');
  await passFirstPages(page);
  await page.getByRole('tab', { name: '密码' }).click();
  await page.getByRole('button', { name: '没有账号？去创建' }).click();
  await page.getByRole('textbox', { name: '邮箱', exact: true }).fill('xiaoman@');
  await page.getByRole('button', { name: '使用 xiaoman@qq.com' }).click();
  await page.getByRole('button', { name: '获取验证码' }).click();
  await expect(page.getByText('已发到 xi***@qq.com')).toBeVisible();
  await page.getByRole('textbox', { name: '邮箱验证码' }).fill(await server.codeFor('xiaoman@qq.com'));
  await page.getByRole('textbox', { name: '密码' }).fill('quiet-pond');
  await page.getByRole('textbox', { name: '昵称' }).fill('小满');
  await page.getByRole('button', { name: '继续' }).click();
  await agreeAndCreate(page);
  await expect(page.getByRole('heading', { name: '你想先用澄屿做什么？' })).toBeVisible();
});

test('a forgotten password: people who help, or a new one by e-mail', async ({ page, server }) => {
  await server.signUp();
  // Written straight into the database, so the account has an address to sign in with that no code
  // has confirmed yet.
  server.edit(`UPDATE users SET email = 'xiaoman@example.com'`);
  await page.goto('/');
  await passFirstPages(page);
  // This attempt also fills in the address: the reset below asks for a code without typing it
  // again.
  await signIn(page, 'xiaoman@example.com', 'was-it-this?');
  await page.getByRole('button', { name: '忘记密码？' }).click();
  await page.getByRole('button', { name: /人工核验$/u }).click();
  await expect(page.getByRole('button', { name: /^抖音/u })).toBeVisible();
  // Turning down the human help leads back to the reset by e-mail, which goes on from there.
  await page.getByRole('button', { name: '先不联系' }).click();

  await page.getByRole('button', { name: '获取验证码' }).click();
  await expect(page.getByText('验证码已发送，10 分钟内有效')).toBeVisible();
  await page.getByRole('textbox', { name: '6 位验证码' }).fill(await server.codeFor('xiaoman@example.com'));
  // Without exact this would also match 再次输入新密码, and a locator that finds two fields fails.
  await page.getByRole('textbox', { name: '新密码', exact: true }).fill('a-new-pond');
  await page.getByRole('textbox', { name: '再次输入新密码' }).fill('a-new-pond');
  await page.getByRole('button', { name: '用邮箱验证码重置' }).click();
  await expect(page.getByText('这个邮箱已经记为已验证')).toBeVisible();
  await page.getByRole('button', { name: '知道了' }).click();
  // Nothing is typed before this press, so the form must already hold the address and the new
  // password.
  await page.getByRole('button', { name: '登录', exact: true }).click();
  await expect(tab(page, '搭子')).toBeVisible();
});

test('each gate comes in its turn, and a link that arrived before waits behind all of them', async ({
  page,
  server,
}) => {
  const { name, password } = await server.signUp();
  // Takes away the consents and the birth month, which brings back those two steps. The phone step
  // needs no edit: the last test here meets it with an account straight from signUp.
  server.edit('DELETE FROM consents; UPDATE users SET birth_year = NULL, birth_month = NULL');
  // The link is opened before anyone is signed in. Its screen is expected only at the very end,
  // after consent, birth month and phone number, so the target has to outlast all three.
  await page.goto(quickLink('weather'));
  await passFirstPages(page);
  await signIn(page, name, password);
  await page.getByRole('checkbox', { name: /我已阅读并同意更新后的协议/u }).click();
  await page.getByRole('button', { name: '确认并继续' }).click();
  await chooseBirthMonth(page);
  await page.getByRole('button', { name: '确认并继续' }).click();
  await expect(page.getByRole('heading', { name: '给账号留一条回家的路' })).toBeVisible();
  await page.getByRole('textbox', { name: '手机号' }).fill('13900139000');
  await page.getByRole('button', { name: '获取验证码' }).click();
  await expect(page.getByRole('button', { name: /\d+ ?[s秒]/u })).toBeVisible();
  await page.getByRole('textbox', { name: '验证码' }).fill(await server.codeFor('13900139000'));
  await page.getByRole('button', { name: '验证手机号并继续' }).click();
  await page.getByRole('button', { name: '知道了' }).click();
  await expect(page.getByRole('heading', { name: '天气关怀' })).toBeVisible();
});

test('a wrong password says so, and a sign-out leads back to the sign-in', async ({ page, server }) => {
  const { name, password } = await server.signUp();
  await page.goto('/');
  await passFirstPages(page);
  await signIn(page, name, 'not-my-word');
  await expect(page.getByRole('alert')).toBeVisible();
  await signIn(page, name, password);
  // The way out is offered on the phone step itself. The sign-in form follows directly, without
  // the first pages being passed a second time.
  await page.getByRole('button', { name: '换一个账号登录' }).click();
  await signIn(page, name, password);
  await expect(page.getByRole('heading', { name: '给账号留一条回家的路' })).toBeVisible();
});

import { type Browser, chromium } from '@playwright/test';
import config from '../../playwright.config';
import type { Drawn } from './screen';

/** The phone's web views: a real engine runs the pages that the app gives as text, and the app hears what they post. */
export function createWebViews(tell: (view: Drawn, message: string) => void) {
  let browser: Promise<Browser> | undefined;

  async function load(view: Drawn, html: string) {
    browser ??= chromium.launch(config.use?.launchOptions);
    const page = await (await browser).newPage();
    await page.exposeFunction('tell', (message: string) => tell(view, message));
    await page.addInitScript('window.ReactNativeWebView = { postMessage: (text) => tell(String(text)) }');
    // As on the phone, the page has no origin, and so neither storage nor a way to anything else.
    await page.goto(`data:text/html;charset=utf-8;base64,${Buffer.from(html).toString('base64')}`);
  }
  return {
    /** A page that has nothing to say is a picture, and those are not looked at here. */
    show(view: Drawn) {
      const html: string = view.props.newSource?.html ?? '';
      if (html.includes('ReactNativeWebView')) void load(view, html);
    },
    close: async () => (await browser)?.close(),
  };
}

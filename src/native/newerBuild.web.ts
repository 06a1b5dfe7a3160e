/** Opens the app anew when the server has a newer build: the files of the running one are gone. False when it has not. */
export async function reopenIfReplaced(): Promise<boolean> {
  const running = document.querySelector('script[type="module"][src]')?.getAttribute('src');
  const page = await fetch(location.pathname, { cache: 'no-store' });
  if (!running || !page.ok || (await page.text()).includes(running)) return false;
  location.reload();
  return true;
}

/*
 * Renders RemoteAssetImage and useRemoteAssetUri against a local server whose manifest lists two
 * entries but which delivers only one of them. The tests share that server, its request counts and
 * the counter behind the blob addresses. The first test therefore needs to run before anything
 * else has made a blob, since it expects number 1.
 */
import { fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { setApiBaseUrl } from '@/api/baseUrls';
import { useRemoteAssetUri } from '@/assetDelivery/remoteAssets';
import { artEntry, startArtServer } from '@/assetDelivery/testArt';
import { files, prepareFiles } from '@/native/files';
import { RemoteAssetImage } from './RemoteAssetImage';

const rain = artEntry('receipt-scenes/rain');
const lost = artEntry('receipt-scenes/lost');
let server: Awaited<ReturnType<typeof startArtServer>>;

beforeAll(async () => {
  // Numbered addresses show reuse: a second object made for the same art would come out as blob:2.
  let count = 0;
  URL.createObjectURL = vi.fn(() => `blob:${++count}`);
  URL.revokeObjectURL = vi.fn();
  server = await startArtServer((path, _, response) => {
    response.setHeader('Access-Control-Allow-Origin', '*');
    if (path === '/assets/manifest') response.end(JSON.stringify({ entries: [rain, lost] }));
    else if (path.includes('rain')) response.end(rain.assetKey);
    else response.writeHead(404).end();
  });
  await prepareFiles();
  await setApiBaseUrl(server.url);
});
afterAll(() => server.close());

const pictures = () => [...document.querySelectorAll('img')].map((picture) => picture.getAttribute('src'));

it('holds the place, then shows the art that the server sent, and has it at once the next time', async () => {
  const image = <RemoteAssetImage assetKey={rain.assetKey} groupId="receipt-scenes" accessibilityLabel="下雨天" />;
  const view = render(image);
  expect(screen.getByRole('img', { name: '下雨天' })).toBeTruthy();
  expect(pictures()).toEqual([]);
  await waitFor(() => expect(pictures()).toEqual(['blob:1']));

  const fading = document.querySelector('img')?.parentElement?.parentElement;
  expect(fading?.style.opacity).toBe('0');
  // The fade hangs on the load event of the picture, so until it is fired here the opacity stays
  // 0.
  fireEvent.load(document.querySelector('img') as HTMLImageElement);
  await waitFor(() => expect(fading?.style.opacity).toBe('1'));

  view.unmount();
  render(image);
  // No waitFor here: the new mount has to find the cached address in its very first render.
  expect(pictures()).toEqual(['blob:1']);
  expect(server.asked.get('/receipt-scenes/rain.webp')).toBe(1);
});

it('keeps the stand-in and stops waiting when the art cannot be had', async () => {
  render(<RemoteAssetImage assetKey={lost.assetKey} groupId="receipt-scenes" standIn="https://a.example/stand-in" />);
  await waitFor(() => expect(server.asked.get('/receipt-scenes/lost.webp')).toBe(1));
  // The spinner comes only after a delay, so its absence right after the request would prove
  // little.
  await new Promise((resolve) => setTimeout(resolve, 450));
  expect(screen.queryByRole('progressbar')).toBeNull();
  expect(pictures()).toEqual(['https://a.example/stand-in']);
});

it('tells the address of a picture, and never that of the key before', async () => {
  const seen: string[] = [];
  const { rerender } = renderHook(
    ({ assetKey }: { assetKey: string | null }) => {
      const uri = useRemoteAssetUri(assetKey);
      // Notes every render, also those in between, where an address left over from the former key
      // would show.
      seen.push(`${assetKey} ${uri && files.size(uri)}`);
    },
    { initialProps: { assetKey: rain.assetKey as string | null } },
  );
  await waitFor(() => expect(seen.at(-1)).toBe(`${rain.assetKey} ${rain.bytes}`));
  rerender({ assetKey: null });
  rerender({ assetKey: lost.assetKey });
  const others = seen.filter((line) => !line.startsWith(rain.assetKey));
  // The Set folds repeated renders; a leftover address would add a line such as "null" followed by
  // a size.
  expect([...new Set(others)]).toEqual(['null null', `${lost.assetKey} null`]);
});

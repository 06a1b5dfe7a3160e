/*
 * Checks how a picture gets into an `img` element. Files written through `files` turn up as blob
 * addresses, addresses of the app are used unchanged, and server pictures go through `fetch` with
 * their headers. The tests read the `src` or compare the elements themselves, which shows whether
 * a picture was shared, kept or made anew.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { AppImage } from './AppImage';
import { files } from './files';
import { networkBack } from './networkBack';

beforeEach(() => {
  let count = 0;
  // The count starts again for each test, so `blob:1` is the first address made in it and `blob:2`
  // the second. Two pictures that both show `blob:1` therefore share one.
  URL.createObjectURL = vi.fn(() => `blob:${++count}`);
  URL.revokeObjectURL = vi.fn();
});

const shown = (name: string) => screen.getByRole('img', { name }).getAttribute('src');

it('draws a file once for all who show it, anew after a change, and never an empty place in between', async () => {
  const uri = 'file:///cache/face.png';
  await files.write(uri, new Uint8Array([1]));
  // The number goes only into a `testID`. With the same string as source, the memoized first
  // picture would otherwise skip the second render and not notice the changed file.
  const both = (key: number) => (
    <>
      <AppImage source={uri} accessibilityLabel="甲" testID={`a${key}`} />
      <AppImage source={{ uri }} accessibilityLabel="乙" />
    </>
  );
  const view = render(both(1));
  await waitFor(() => expect(shown('乙')).toBe('blob:1'));
  expect(shown('甲')).toBe('blob:1');

  await files.write(uri, new Uint8Array([2]));
  view.rerender(both(2));
  // Checked without waiting: the new bytes have no address yet, so the old one has to stay until
  // `blob:2` arrives.
  expect(shown('甲')).toBe('blob:1');
  await waitFor(() => expect(shown('甲')).toBe('blob:2'));
});

it('keeps a picture of the app until the file that takes its place is there', async () => {
  await files.write('file:///cache/dressed.png', new Uint8Array([1]));
  const view = render(<AppImage source="/web/preview.webp" accessibilityLabel="珀珀" />);
  view.rerender(<AppImage source="file:///cache/dressed.png" accessibilityLabel="珀珀" />);
  expect(shown('珀珀')).toBe('/web/preview.webp');
  await waitFor(() => expect(shown('珀珀')).toBe('blob:1'));
  // An address of the app needs no fetching, so it must be there in the same render.
  view.rerender(<AppImage source="/web/other.webp" accessibilityLabel="珀珀" />);
  expect(shown('珀珀')).toBe('/web/other.webp');
});

it('fetches a server picture with its headers and tells when that fails', async () => {
  // `fetch` resolves on a 401 as well, so the failure has to be told from the status and not from
  // a rejected promise.
  const fetched = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(null, { status: 401 }));
  const onError = vi.fn();
  const headers = { Authorization: 'Bearer x' };
  render(<AppImage source={{ uri: 'https://a.example/1', headers }} onError={onError} />);
  await waitFor(() => expect(onError).toHaveBeenCalledOnce());
  expect(fetched).toHaveBeenCalledWith('https://a.example/1', { headers });
  expect(document.querySelector('img')).toBeNull();
});

it('tries a picture again when the network is back', async () => {
  render(<AppImage source="/web/face.webp" accessibilityLabel="珀珀" />);
  const lost = screen.getByRole('img', { name: '珀珀' });
  // Nothing has failed yet, so the element must survive this signal. Only after the error below
  // may the same signal replace it.
  act(() => networkBack.emit());
  expect(screen.getByRole('img', { name: '珀珀' })).toBe(lost);
  fireEvent.error(lost);
  act(() => networkBack.emit());
  expect(screen.getByRole('img', { name: '珀珀' })).not.toBe(lost);
});

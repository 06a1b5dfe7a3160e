/*
 * Checks that addresses of the app and of the device turn into each other without loss, and that
 * spellings leading out of the two roots are refused.
 */
import { describe, expect, it } from 'vitest';
import { canonicalAddress, fileAddress, fromDeviceAddress, toDeviceAddress } from './addresses';

const folders = { document: 'file:///data/user/0/app/files/', cache: 'file:///data/user/0/app/cache/' };

describe('file addresses', () => {
  it('keeps every name one folder or file, there and back', () => {
    const address = fileAddress('document', '文稿', 'a%2Fb', '100% 完成?.png');
    // The name `a%2Fb` must be encoded to `a%252Fb` and decoded just once, or it would fall apart
    // into two names.
    expect(fromDeviceAddress(toDeviceAddress(address, folders), folders)).toBe(address);
    expect(toDeviceAddress(address, folders)).toMatch(/^file:\/\/\/data\/user\/0\/app\/files\/%E6/u);
    expect(canonicalAddress('file:///document/文稿/小 结.txt')).toBe(fileAddress('document', '文稿', '小 结.txt'));
  });

  // In turn: a step upwards, slashes hidden in a name, an empty name, a root that merely begins
  // like `document`, and a device address.
  it.each([
    'file:///document/../databases/x',
    'file:///cache/a%2F..%2F..%2Fb',
    'file:///document/a//b',
    'file:///documents/a',
    'file:///data/user/0/app/files/a',
  ])('refuses %s', (address) => {
    expect(() => canonicalAddress(address)).toThrow();
  });

  it('leaves addresses of other places alone', () => {
    expect(toDeviceAddress('content://picked/1', folders)).toBe('content://picked/1');
    expect(fromDeviceAddress('file:///sdcard/a.png', folders)).toBe('file:///sdcard/a.png');
    // A bare path is encoded name by name before it is compared with the folders.
    expect(fromDeviceAddress('/data/user/0/app/cache/小 结.png', folders)).toBe(fileAddress('cache', '小 结.png'));
  });
});

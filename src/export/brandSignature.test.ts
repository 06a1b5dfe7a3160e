import 'fake-indexeddb/auto';
import { expect, it } from 'vitest';
import { keyValue } from '@/native/keyValue';
import {
  BRAND_SIGNATURE_PREFERENCE_KEY,
  DEFAULT_BRAND_SIGNATURE_SPEC,
  loadBrandSignatureSpec,
  saveBrandSignatureSpec,
} from './brandSignature';

it.each(['{', 'null', '{"enabled":false,"qrMode":"none","placement":"middle"}'])(
  'never loses the signature to the stored text %s',
  async (text) => {
    await keyValue.set(BRAND_SIGNATURE_PREFERENCE_KEY, text);
    expect(await loadBrandSignatureSpec()).toEqual(DEFAULT_BRAND_SIGNATURE_SPEC);
  },
);

it('remembers the place, and nothing else that it is told', async () => {
  const wanted = { enabled: true, qrMode: 'website', placement: 'top-left' };
  expect(await saveBrandSignatureSpec({ enabled: false, placement: 'top-left' })).toEqual(wanted);
  expect(await loadBrandSignatureSpec()).toEqual(wanted);
});

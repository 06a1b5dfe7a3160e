import 'fake-indexeddb/auto';
import { expect, it } from 'vitest';
import { activateAppThemeStyles } from '@/components/ui/theme';
import { keyValue } from '@/native/keyValue';
import {
  applyBrandSignatureToHtml,
  BRAND_SIGNATURE_PREFERENCE_KEY,
  DEFAULT_BRAND_SIGNATURE_SPEC,
  loadBrandSignatureSpec,
  resolveStoredBrandSignature,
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
  // A request to switch the signature off comes back with it still on.
  expect(await saveBrandSignatureSpec({ enabled: false, placement: 'top-left' })).toEqual(wanted);
  expect(await loadBrandSignatureSpec()).toEqual(wanted);
});

it('signs a page in the colours that the app wears, before its closing tags or around a fragment', async () => {
  const signature = await resolveStoredBrandSignature('token');
  for (const skin of ['peach-cafe', 'sprout']) {
    const { colors } = activateAppThemeStyles(skin);
    // Upper-case tags must match too, and without a closing body tag the block goes last.
    const page = applyBrandSignatureToHtml('<HEAD></HEAD><p>好</p>', signature);
    expect(page).toMatch(/^<HEAD><style .*<\/style><\/HEAD><p>好<\/p><aside .*<\/aside>$/su);
    expect(page).toContain(`color: ${colors.brandDark}`);
  }
});

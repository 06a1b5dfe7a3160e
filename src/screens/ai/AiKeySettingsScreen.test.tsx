/*
 * Runs the key settings screen against storage that fails on purpose, and checks that what the
 * user reads matches what the phone really holds. Each test then restores the storage and expects
 * the same step to succeed.
 */
import { cleanup, fireEvent, screen } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { saveByokCredential } from '@/ai/byokKeyStore';
import { getAiEngineChoice, setAiEngineChoice, setByokProfile } from '@/ai/byokRuntime';
import { allowAi } from '@/ai/testAiAccess';
import { API_KEY_PREFIX } from '@/contracts/aiProviderCatalog';
import { keyValue } from '@/native/keyValue';
import { secureStore } from '@/native/secureStore';
import { renderScreen } from '@/screens/testScreen';
import { AiKeySettingsScreen } from './AiKeySettingsScreen';

const press = async (name: string) => fireEvent.click(await screen.findByRole('button', { name }));
const broken = async () => {
  throw new Error('broken');
};

beforeEach(async () => {
  // Every request fails, so nothing here can depend on a server.
  vi.stubGlobal('fetch', broken);
  await allowAi({ platform: true, ownKeys: true, account: 'lin' });
});

it('goes back to the platform without a key, and tries that once where the phone keeps nothing', async () => {
  await setAiEngineChoice('lin', 'byok');
  // Placed after the choice of byok is stored, so only the screen's own write meets the failure.
  const set = vi.spyOn(keyValue, 'set').mockImplementation(broken);
  renderScreen(AiKeySettingsScreen);
  await press('知道了');
  await vi.waitFor(() => expect(screen.queryByText('没能保存这次切换')).toBeNull());
  // The exact list proves a single attempt. A screen that tried again on each render would add
  // more calls.
  expect(set.mock.calls).toEqual([['norvane.ai.engine-choice.lin.v1', 'platform']]);
  // Takes the first screen away, so that the second one starts afresh with working storage.
  cleanup();

  set.mockRestore();
  renderScreen(AiKeySettingsScreen);
  await vi.waitFor(() => expect(getAiEngineChoice()).toBe('platform'));
});

it('says that a key is still there when the phone did not delete it', async () => {
  const key = `${API_KEY_PREFIX}abcdefghijklmnop1234`;
  setByokProfile(await saveByokCredential('lin', 'qwen', key, 'qwen-plus', ['chat']));
  // A start without a network knows the account's id alone.
  renderScreen(AiKeySettingsScreen, { session: { accountId: 'lin', user: null } });
  const remove = vi.spyOn(secureStore, 'remove').mockImplementation(broken);
  await press('删除本机保存的密钥');
  await press('删除');
  await screen.findByText('密钥还在这台手机上');
  await press('知道了');
  // The card must still show the masked key, its last four characters included, because the
  // deletion did not happen.
  expect(screen.getByText(`密钥 ${API_KEY_PREFIX}****1234`)).toBeTruthy();

  remove.mockRestore();
  await press('删除本机保存的密钥');
  await press('删除');
  await screen.findByText('配置自己的密钥');
});

/*
 * Runs both start-up gates against stored flags that are wrong, right, missing or failing, with a
 * small app behind them that reports when it mounts. One table drives the same cases through each
 * gate. A new start is imitated by unmounting everything and rendering again, so whatever a gate
 * remembers has to come from keyValue. The store and the shared spy are emptied before each test.
 */
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { type ComponentType, type ReactNode, useEffect } from 'react';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { keyValue } from '@/native/keyValue';
import { PrivacyGate } from './PrivacyGate';
import { WelcomeLetterGate } from './WelcomeLetterGate';
import { paragraphKind, WELCOME_LETTER_BODY } from './WelcomeLetterText';
import { WELCOME_LETTER_SEEN_KEY } from './welcomeLetterSeen';

/**
 * The entries in others are near misses, such as 'SEEN' for 'seen', and must still bring up the
 * title: a gate opens on the exact value in passed.
 */
const gates = [
  {
    name: 'the privacy notice',
    Gate: PrivacyGate,
    key: 'zounpet.privacyConsent.v9',
    passed: '1',
    others: ['0', 'true', ''],
    title: '隐私保护提示',
    action: '同意并继续',
  },
  {
    name: 'the welcome letter',
    Gate: WelcomeLetterGate,
    key: WELCOME_LETTER_SEEN_KEY,
    passed: 'seen',
    others: ['SEEN', '1', ''],
    title: '给你的一封信',
    action: '开始使用澄屿',
  },
];

const started = vi.fn();
function App() {
  // Effects run on mount, so a call proves that the wrapped tree came to life, not merely that its
  // element was created.
  useEffect(() => void started(), []);
  return <Text>澄屿首页</Text>;
}

const metrics = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 24, right: 0, bottom: 16, left: 0 },
};
function startBehind(Gate: ComponentType<{ children: ReactNode }>) {
  cleanup();
  render(
    <SafeAreaProvider initialMetrics={metrics}>
      <Gate>
        <App />
      </Gate>
    </SafeAreaProvider>,
  );
}

const press = (name: string) => fireEvent.click(screen.getByRole('button', { name }));

beforeEach(async () => {
  started.mockClear();
  await keyValue.removeMany(await keyValue.keys());
});

describe.each(gates)('$name', ({ Gate, key, passed, others, title, action }) => {
  const start = () => startBehind(Gate);

  it('is shown once per installation, and nothing runs behind it', async () => {
    for (const stored of others) {
      await keyValue.set(key, stored);
      start();
      await screen.findByText(title);
    }
    expect(started).not.toHaveBeenCalled();
    press(action);
    await screen.findByText('澄屿首页');
    // Polled, because the letter gate opens before its write has finished.
    await vi.waitFor(async () => expect(await keyValue.get(key)).toBe(passed));
    start();
    await screen.findByText('澄屿首页');
  });

  it('never shuts anybody out when the phone cannot remember', async () => {
    // Each failure lasts for one call, so the second start reads a working store, finds nothing
    // written and shows the gate again.
    vi.spyOn(keyValue, 'get').mockRejectedValueOnce(new Error('disk'));
    vi.spyOn(keyValue, 'set').mockRejectedValueOnce(new Error('disk'));
    start();
    await screen.findByText(title);
    press(action);
    await screen.findByText('澄屿首页');
    start();
    await screen.findByText(title);
  });
});

it('a declined notice leaves nothing running and nothing stored', async () => {
  startBehind(PrivacyGate);
  await screen.findByText('隐私保护提示');
  press('不同意并退出');
  await screen.findByText('可以关闭此页面了');
  expect(started).not.toHaveBeenCalled();
  expect(await keyValue.keys()).toEqual([]);
});

it('the letter marks its key sentences, its quotation and its signature', () => {
  const kinds = WELCOME_LETTER_BODY.split('\n\n').map(paragraphKind);
  expect(kinds.filter((kind) => kind !== 'body')).toEqual(['opening', 'insight', 'insight', 'quote', 'signature']);
  expect(kinds.at(-1)).toBe('signature');
  // Elsewhere this sentence would be an insight; at index 0 the position wins.
  expect(paragraphKind('遗忘不是学习的敌人。', 0)).toBe('opening');
});

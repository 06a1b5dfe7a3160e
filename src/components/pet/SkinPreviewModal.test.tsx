import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import type { PetCatalogSkin } from '@/contracts/pet';
import { SkinPreviewModal } from './SkinPreviewModal';

const outfit: PetCatalogSkin = { id: 'x', name: '晨曦', unlockLabel: '连续登录七天' };
const trial = { trialEquippable: true, unlockProgressTarget: 7, unlockProgressCurrent: 4 };
const order: string[] = [];
const told = (name: string) => () => void order.push(name);

function open(more: Partial<PetCatalogSkin>, { owned = false, worn = false, shareBusy = null as string | null } = {}) {
  order.length = 0;
  render(
    <SkinPreviewModal
      previewSkin={{ ...outfit, ...more }}
      previewPermanentOwned={owned}
      equippedSkinId={worn ? 'x' : 'sprout'}
      busy={false}
      shareBusySkinId={shareBusy}
      unlockDates={{}}
      onClose={told('close')}
      onEquip={told('equip')}
      onShare={told('share')}
      onOpenStudy={told('study')}
      onOpenAchievements={told('achievements')}
    />,
  );
}

test.each([
  ['owned', {}, { owned: true }, '换上晨曦', 'equip'],
  ['open to try on', trial, {}, '先试穿晨曦，尚未永久解锁', 'equip'],
  [
    'from school, whatever else unlocks it',
    { educationLevel: 'high', unlockAchievementId: 'a' },
    {},
    '连续登录七天，去学习',
    'study',
  ],
  ['from an achievement', { unlockAchievementId: 'a' }, {}, '查看晨曦解锁成就', 'achievements'],
])('an outfit %s offers the one thing that fits', (_, more, state, label, action) => {
  open(more, state);
  fireEvent.click(screen.getByRole('button', { name: label }));
  expect(order).toEqual(['close', action]);
});

test('what is worn on trial is not called owned, and says what is missing', () => {
  open(trial, { worn: true });
  expect(screen.getByText('你正在试穿这套，它还不属于你')).toBeTruthy();
  expect(screen.getByText('试穿不等于已获得。还要再连续登录 3 天，它才会永久归你。')).toBeTruthy();
  expect(screen.getByRole('button', { name: '晨曦试穿中，尚未永久解锁' }).getAttribute('aria-disabled')).toBe('true');
});

test('only one share card is made at a time', () => {
  open({}, { owned: true, shareBusy: 'other' });
  expect(screen.getByText('解锁日期：早期记录暂未保存')).toBeTruthy();
  expect(screen.getByRole('button', { name: '生成晨曦解锁分享卡' }).getAttribute('aria-disabled')).toBe('true');
});

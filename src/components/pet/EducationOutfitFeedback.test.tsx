import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import type { PetCatalog, PetProfile } from '@/contracts/pet';
import { navigationRef } from '@/navigation/navigationRef';
import { renderScreen } from '@/screens/testScreen';
import { EducationOutfitFeedback } from './EducationOutfitFeedback';

const catalog = {
  studyByEducation: {},
  policy: { educationOrder: ['kindergarten', 'preschool', 'elementary'] },
} as unknown as PetCatalog;
const reward = { outfit: { skinId: 'education-preschool', educationLevel: 'preschool', name: '薄荷绘梦' } };
const pupil = { education: 'kindergarten', ownedSkins: ['sprout'] } as PetProfile;
const promoted = { ...pupil, education: 'preschool', educationReward: reward } as PetProfile;
const rewarded = { ...promoted, ownedSkins: ['sprout', 'education-preschool'] };

const onOpenStudy = vi.fn();
let show: (pet: PetProfile, accountId?: string) => void;

function Home() {
  const [{ pet, accountId }, set] = useState({ pet: pupil, accountId: 'lin' });
  show = (next, account = 'lin') => act(() => set({ pet: next, accountId: account }));
  return <EducationOutfitFeedback pet={pet} catalog={catalog} accountId={accountId} onOpenStudy={onOpenStudy} />;
}
test('a promotion is told once its outfit is in the wardrobe, and leads there', async () => {
  renderScreen(Home);
  show(promoted);
  expect(screen.queryByText('升入学前班')).toBeNull();
  show(rewarded);
  expect(screen.getByText('「薄荷绘梦」已永久解锁，已加入你的衣柜。')).toBeTruthy();
  fireEvent.click(screen.getByRole('button', { name: '去衣柜试穿' }));
  const params = { category: 'education', previewSkinId: 'education-preschool' };
  await waitFor(() => expect(navigationRef.getCurrentRoute()).toMatchObject({ name: '珀珀衣柜', params }));
});

test('another account hears nothing of it', () => {
  renderScreen(Home);
  show(promoted);
  show(rewarded, 'zhou');
  expect(screen.queryByText('升入学前班')).toBeNull();
});

test('a request to study is carried out once', () => {
  renderScreen(Home);
  const ask = () => act(() => navigationRef.setParams({ educationStudyRequestId: 'wardrobe-1' } as never));
  ask();
  expect(navigationRef.getCurrentRoute()?.params).toMatchObject({ educationStudyRequestId: undefined });
  ask();
  expect(onOpenStudy).toHaveBeenCalledTimes(1);
});

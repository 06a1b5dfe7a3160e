/*
 * Runs openDestination against a real navigation container and reads the stack of routes after
 * each step.
 */
import { act } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderScreen } from '@/screens/testScreen';
import { navigationRef } from './navigationRef';
import { openDestination } from './pendingNavigation';

it('goes back to the tabs from a page above them, in place of laying others on top', async () => {
  renderScreen(() => null, { route: 'Tabs' });
  const open = () => navigationRef.getRootState()?.routes.map(({ name }) => name);
  await act(async () => openDestination({ route: '反馈' }));
  expect(open()).toEqual(['Tabs', '反馈']);
  await act(async () => openDestination({ tab: '任务' }));
  // Going to a tab removed the page above; without the pop option a second Tabs would lie on top
  // of it.
  expect(open()).toEqual(['Tabs']);
  expect(navigationRef.getCurrentRoute()?.params).toMatchObject({ screen: '任务' });
});

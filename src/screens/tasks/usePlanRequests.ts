import { useIsFocused, useNavigation, useRoute } from '@react-navigation/native';
import { useRouteRequest } from '@/core/react';
import type { usePlanActions } from './usePlanActions';
import type { Plans } from './usePlans';

type Params = { createPlanRequestId?: unknown; openTaskId?: unknown; notificationRequestId?: unknown };

const isRequestId = (id: unknown): id is number => Number.isSafeInteger(id) && (id as number) > 0;

/** What links and notifications ask of the plan tab: to begin a new plan, or to open one. */
export function usePlanRequests({ tasks, loaded }: Plans, actions: ReturnType<typeof usePlanActions>) {
  const navigation = useNavigation();
  const focused = useIsFocused();
  const params = (useRoute().params ?? {}) as Params;
  const { create, edit, openCreate, openRow } = actions;

  const createId = isRequestId(params.createPlanRequestId) ? params.createPlanRequestId : null;
  useRouteRequest(focused && !create.closing ? createId : null, () => {
    navigation.setParams({ createPlanRequestId: undefined } as never);
    if (!create.open && !edit) openCreate();
  });

  // A task that is not in the list yet is opened once a list brings it.
  const taskId = String(params.openTaskId ?? '').trim();
  const task = focused && loaded && taskId ? tasks.find(({ id }) => id === taskId) : undefined;
  useRouteRequest(task ? String(params.notificationRequestId ?? taskId) : null, () => task && openRow(task));
}

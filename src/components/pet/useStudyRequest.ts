import { useIsFocused, useNavigation, useRoute } from '@react-navigation/native';
import { useRouteRequest } from '@/core/react';

const PARAM = 'educationStudyRequestId';

/** For the pet's tab: other pages send the user there to study, once per request. */
export function useStudyRequest(onOpenStudy: () => void) {
  const navigation = useNavigation();
  const focused = useIsFocused();
  const requestId = (useRoute().params as Record<string, unknown> | undefined)?.[PARAM];
  useRouteRequest(focused && typeof requestId === 'string' ? requestId : null, () => {
    navigation.setParams({ [PARAM]: undefined } as never);
    onOpenStudy();
  });
}

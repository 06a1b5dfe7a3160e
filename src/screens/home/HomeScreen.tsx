import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { api } from '@/api';
import { userFacingErrorMessage } from '@/api/userFacingError';
import { remoteAssets } from '@/assetDelivery/remoteAssets';
import { useAcceptPet } from '@/components/pet/useAcceptPet';
import { useStudyRequest } from '@/components/pet/useStudyRequest';
import { useServerAvailabilityExperience } from '@/components/serverAvailability';
import { useAppDialog } from '@/components/ui/AppDialog';
import { EmptyState, ErrorView } from '@/components/ui/states';
import { Screen } from '@/components/ui/surfaces';
import type { PetProfile } from '@/contracts/pet';
import { useGeneration } from '@/core/generation';
import { useStableCallback } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { PetCard } from './PetCard';

/** The dock floats above the page. */
const ABOVE_DOCK = 100;

/** The pet at home. Its care, its lessons and the ways to everything else move in later. */
export function HomeScreen() {
  const navigation = useNavigation();
  const focused = useIsFocused();
  const { token } = useAuth();
  const { recoverySequence } = useServerAvailabilityExperience();
  const { bottom } = useSafeAreaInsets();
  const acceptPet = useAcceptPet();
  const { dialog, showNotice } = useAppDialog();
  const [pet, setPet] = useState<PetProfile | null>(null);
  const [error, setError] = useState<string | null>(null);
  const loads = useGeneration(token, focused);

  const load = useStableCallback(async () => {
    if (!token) return;
    const isCurrent = loads.next();
    setError(null);
    try {
      const fresh = await api.getPet(token);
      if (!isCurrent()) return;
      setPet(fresh);
      await acceptPet(fresh);
    } catch (failure) {
      if (isCurrent()) setError(userFacingErrorMessage(failure, '珀珀没有回应，请检查网络后重试。'));
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a server that has come back is asked again
  useEffect(() => {
    if (focused && token) void load();
  }, [focused, token, load, recoverySequence]);

  const equippedSkinId = pet?.equippedSkinId;
  useEffect(() => {
    if (equippedSkinId) remoteAssets.warmupEquipped({ equippedSkinId });
  }, [equippedSkinId]);

  useStudyRequest(() =>
    showNotice({ title: '课堂还没有建好', message: '陪珀珀上课的地方正在布置，建好后就从这里进去。' }),
  );

  return (
    <Screen contentStyle={[styles.page, { paddingBottom: bottom + ABOVE_DOCK }]}>
      {pet ? (
        <PetCard pet={pet} animated={focused} onOpenWardrobe={() => navigation.navigate('珀珀衣柜')} />
      ) : error ? (
        <ErrorView title="珀珀暂时没连上" hint={error} onRetry={load} />
      ) : (
        <EmptyState title="正在接回珀珀…" />
      )}
      {dialog}
    </Screen>
  );
}

const styles = StyleSheet.create({ page: { flexGrow: 1, justifyContent: 'center', maxWidth: 560 } });

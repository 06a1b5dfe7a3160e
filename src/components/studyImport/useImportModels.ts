/*
 * Offers the models an import can use with the account's own keys and settles on two different
 * ones. A refresh on focus loads the stored key profiles and then a model directory for each
 * provider; each render filters these by capability into one map. The user's wishes are kept as
 * keys and looked up in that map, so a wish that no longer fits gives way to a default without
 * being cleared.
 */
import { useCallback, useState } from 'react';
import { readByokCredentialProfiles } from '@/ai/byokKeyStore';
import { type ModelDirectory, refreshModelDirectory } from '@/ai/byokProviderDirectory';
import { useByokProfile } from '@/ai/byokRuntime';
import { useDeferredFocusEffect } from '@/components/ui';
import { AI_PROVIDER_IDS } from '@/contracts/aiProviderCatalog';
import { useGeneration } from '@/core/generation';
import { useStableCallback } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { modelChoiceKey, type StudyContentImportModelChoice } from '@/studyContent/importReview';

type Known = Awaited<ReturnType<typeof readByokCredentialProfiles>>;

/** Two models of the user's own keys: one that reads the files, another that judges what it made of them. */
export function useImportModels(withImages: boolean) {
  const { accountId } = useAuth();
  const { profile, loaded } = useByokProfile();
  // Seeded with the active profile, so there can be a choice before the first refresh has
  // answered.
  const [profiles, setProfiles] = useState<Known>(profile ? [profile] : []);
  const [directories, setDirectories] = useState<ModelDirectory[]>([]);
  const [loading, setLoading] = useState(false);
  const [wished, setWished] = useState<{ primary?: string; secondary?: string }>({});
  const rounds = useGeneration(accountId);

  const refresh = useStableCallback(async () => {
    // Each refresh opens a new round, and the checks after each await keep an overtaken one from
    // writing its results or ending the loading state of the newer one.
    const isCurrent = rounds.next();
    if (!accountId) {
      setProfiles([]);
      setDirectories([]);
      return;
    }
    setLoading(true);
    try {
      const held = await readByokCredentialProfiles(accountId, AI_PROVIDER_IDS);
      if (!isCurrent()) return;
      setProfiles(held);
      // One rejected directory rejects them all; the catch then falls back to the active profile
      // and its saved model.
      const found = await Promise.all(held.map(({ providerId }) => refreshModelDirectory(accountId, providerId)));
      if (isCurrent()) setDirectories(found);
    } catch {
      if (!isCurrent()) return;
      setProfiles(profile ? [profile] : []);
      setDirectories([]);
    } finally {
      if (isCurrent()) setLoading(false);
    }
  });
  useDeferredFocusEffect(
    // biome-ignore lint/correctness/useExhaustiveDependencies: another account, or a key that was just saved
    useCallback(() => void refresh(), [refresh, accountId, profile]),
  );

  const eligible = new Map<string, StudyContentImportModelChoice>();
  for (const { providerId, modelId, capabilities } of profiles) {
    // Only a directory marked 'live' replaces the saved model. Without one, the profile's own
    // model id and capabilities stand in as a list of one.
    const live = directories.find((directory) => directory.providerId === providerId && directory.source === 'live');
    for (const model of live?.models ?? [{ id: modelId, capabilities }]) {
      const fits = model.capabilities.includes('chat') && (!withImages || model.capabilities.includes('vision'));
      const choice = { providerId, modelId: model.id };
      const key = modelChoiceKey(choice);
      // Keeps the first choice for a key, so duplicates in a directory appear once.
      if (fits && !eligible.has(key)) eligible.set(key, choice);
    }
  }
  const first = [...eligible.values()];
  // The wish comes first, then the active profile's model, then the first that fits. Each result
  // is an object taken from the map.
  const primary =
    eligible.get(wished.primary ?? '') ?? (profile && eligible.get(modelChoiceKey(profile))) ?? first.at(0);
  // Comparing by reference is enough, because `primary` is one of the very values in this list.
  const others = first.filter((choice) => choice !== primary);
  // With A1, A2 and B1 eligible and A1 as primary, the default is A2, from the same provider. If
  // the wished model has become the primary, it is no longer among `others` and the default
  // applies.
  const secondary =
    others.find((choice) => modelChoiceKey(choice) === wished.secondary) ??
    others.find(({ providerId }) => providerId === primary?.providerId) ??
    others.at(0);
  return {
    configured: loaded && profiles.length > 0,
    loading,
    refresh: () => void refresh(),
    all: first,
    others,
    primary,
    secondary,
    ready: primary !== undefined && secondary !== undefined,
    choosePrimary: (key: string) => setWished((held) => ({ ...held, primary: key })),
    chooseSecondary: (key: string) => setWished((held) => ({ ...held, secondary: key })),
  };
}

export type ImportModels = ReturnType<typeof useImportModels>;

/*
 * Carries a key from the text field to the phone's key store. Models are loaded either with the
 * typed key or with the saved one, and both ways go through `load`. `save` checks the form of the
 * key, has `verify` try it with the provider, stores it, publishes the profile and then tells the
 * user. The step is reported through `setStep` along the way, which is how the screen knows when
 * to lock its controls. The typed key stays in state until it has been stored.
 */
import { useEffect, useState } from 'react';
import { useLiveAiDisabled } from '@/ai/appConfig';
import { ByokKeyStoreError, type ByokProfile, saveByokCredential } from '@/ai/byokKeyStore';
import {
  fetchModelDirectoryWithKey,
  type ModelDirectory,
  probeByokKey,
  refreshModelDirectory,
} from '@/ai/byokProviderDirectory';
import { getAiEngineChoice, isByokAccountSignedIn, setAiEngineChoice, setByokProfile } from '@/ai/byokRuntime';
import { ByokTransportError, describeByokError } from '@/ai/byokTransport';
import type { AppDialogApi } from '@/components/ui';
import { BYOK_PRIVACY_PROMISE } from '@/contracts/aiEntryAvailability';
import {
  AI_PROVIDER_CATALOG,
  type AiProviderId,
  API_KEY_PREFIX,
  isPlausibleApiKey,
} from '@/contracts/aiProviderCatalog';
import { useStableCallback } from '@/core/react';
import { useAuth } from '@/session/authContext';

/** What the setup of a key is doing. Meanwhile nothing of it can be changed. */
export type SetupStep = 'idle' | 'loading_models' | 'verifying' | 'saving';

type KeySetup = {
  providerId: AiProviderId;
  /** The saved profile, when it is one of this provider. */
  saved: ByokProfile | null;
  setStep(step: SetupStep): void;
  dialog: AppDialogApi;
  /** The user wants the new key to be used at once. */
  useOwnKey(): void;
};

/** The key that is being entered for one provider: its models, its test, and how it is kept. */
export function useKeySetup({ providerId, saved, setStep, dialog, useOwnKey }: KeySetup) {
  const { accountId: userId } = useAuth();
  const platformOff = useLiveAiDisabled();
  const { label, fallbackModels } = AI_PROVIDER_CATALOG[providerId];
  const [keyText, setKeyText] = useState('');
  const [directory, setDirectory] = useState<ModelDirectory | null>(null);
  // Starts from the saved model, so that loading the list for a saved key does not change the
  // user's choice.
  const [chosenModel, chooseModel] = useState(saved?.modelId ?? null);
  const models = directory?.models ?? [];
  // Check, test and storage all use the trimmed key, so blanks from pasting do no harm, and a
  // field with blanks alone counts as empty.
  const key = keyText.trim();

  // Shows the notice itself, so callers only have to stop on false. `advice` is the end of its
  // sentence and brings its own punctuation.
  function isWellFormed(advice: string) {
    if (isPlausibleApiKey(providerId, key)) return true;
    const message = `${label}的密钥是 ${API_KEY_PREFIX} 开头的一长串${advice}`;
    dialog.showNotice({ title: '密钥格式看起来不对', message, tone: 'warning' });
    return false;
  }

  // Returns the id of the first model, or null for an empty list, and leaves it to the caller
  // whether to choose it.
  async function load(ask: () => Promise<ModelDirectory>) {
    setStep('loading_models');
    const answer = await ask();
    setDirectory(answer);
    setStep('idle');
    return answer.models[0]?.id ?? null;
  }

  async function loadModelsForNewKey() {
    if (!isWellFormed('。请从厂商控制台整串复制，注意别漏掉开头或结尾的字符。')) return;
    // A new key may have other models, so the first of the new list replaces any earlier choice.
    chooseModel(await load(() => fetchModelDirectoryWithKey(providerId, key)));
  }

  const reloadSavedKeyModels = useStableCallback(async () => {
    if (!userId || !saved) return;
    const first = await load(() => refreshModelDirectory(userId, providerId));
    // Here an earlier choice stands: with b held and a list of a and b it stays b; only null
    // becomes a.
    chooseModel((held) => held ?? first);
  });
  // A boolean, so that another profile object for the same provider does not set off another load.
  const isSaved = saved !== null;
  useEffect(() => {
    if (isSaved) void reloadSavedKeyModels();
  }, [isSaved, reloadSavedKeyModels]);

  /** Null when the key is not to be saved; else whether the provider has taken it. */
  async function verify(modelId: string): Promise<boolean | null> {
    setStep('verifying');
    const probe = await probeByokKey(providerId, key, modelId);
    if (probe.ok) return true;
    // The step ends before the user is told or asked, so the progress line does not stay up behind
    // the dialog.
    setStep('idle');
    const reason = describeByokError(new ByokTransportError(providerId, 0, probe.code));
    // The provider has refused the key, so saving it anyway is not offered. Other failures may
    // have causes outside the key, and there the user decides.
    if (probe.code === 'unauthorized') {
      const message = `${reason}\n\n没有保存，你现在的配置没有被改动。`;
      dialog.showNotice({ title: '这个密钥没通过验证', message, tone: 'warning' });
      return null;
    }
    const saveAnyway = await dialog.confirmDialog({
      title: '这次没验证成功',
      message: `${reason}\n\n这未必是密钥的问题。可以先保存，等会儿直接用功能试试；不行再回来换一个。`,
      confirmLabel: '仍然保存',
      cancelLabel: '先不保存',
    });
    return saveAnyway ? false : null;
  }

  async function save() {
    if (!userId || !isWellFormed('，请整串复制后再试。')) return;
    // Models need not be loaded before saving. With nothing chosen and no list, the first fallback
    // model of the catalog is tested and saved.
    const modelId = chosenModel ?? models[0]?.id ?? fallbackModels[0];
    const verified = await verify(modelId);
    // Compared with null because false, meaning saved without proof, must go on. The account is
    // checked again since time has passed while waiting for the provider and perhaps for the user.
    if (verified === null || !isByokAccountSignedIn(userId)) return;
    setStep('saving');
    const capabilities = models.find(({ id }) => id === modelId)?.capabilities ?? ['chat'];
    let profile: ByokProfile;
    try {
      profile = await saveByokCredential(userId, providerId, key, modelId, capabilities);
    } catch (error) {
      const unsafe = error instanceof ByokKeyStoreError && error.code === 'secure_store_unavailable';
      dialog.showNotice({ title: '没能保存', message: unsafe ? NO_SECURE_STORE : NOT_SAVED, tone: 'warning' });
      return;
    } finally {
      // Before the profile is known, which begins the next step: its models are loaded.
      setStep('idle');
    }
    // Reached only after the key is stored; a failure returns above and leaves the text for
    // another try.
    setKeyText('');
    setByokProfile(profile, userId);
    // Pictures follow the choice alone, and without the platform there is no other.
    if (platformOff) await setAiEngineChoice(userId, 'byok').catch(() => undefined);
    tellSaved(`${label} · ${modelId}`, verified);
  }

  function tellSaved(model: string, verified: boolean) {
    const title = verified ? '已保存并验证通过' : '已保存，还没有验证过';
    const usable = verified ? '可以用了。' : '等会儿直接用功能试试。';
    // When the own key is already in use, or the platform is off, there is nothing to switch and a
    // notice is enough. Otherwise the dialog offers the switch through `useOwnKey`. The choice is
    // read only now because `save` may just have set it.
    if (platformOff || getAiEngineChoice() !== 'platform') {
      const message = `${model} ${verified ? '现在' : ''}${usable}${BYOK_PRIVACY_PROMISE}`;
      dialog.showNotice({ title, message, tone: 'success' });
      return;
    }
    dialog.showDialog({
      title,
      message: `${model} ${usable}${BYOK_PRIVACY_PROMISE}\n\n不过现在这些功能用的还是澄屿提供的额度。要现在就改成用你自己的吗？`,
      icon: 'swap-horizontal',
      actions: [
        { label: '先不切', tone: 'neutral', cancel: true },
        { label: '改用我自己的', tone: 'primary', onPress: useOwnKey },
      ],
    });
  }

  return {
    keyText,
    setKeyText,
    hasKey: key !== '',
    directory,
    chosenModel,
    chooseModel,
    loadModelsForNewKey,
    reloadSavedKeyModels,
    save,
  };
}

/**
 * These two can stand below the hook, as they are read only when a save fails, long after the
 * module has loaded.
 */
const NO_SECURE_STORE =
  '这台设备的系统安全存储不可用，澄屿不会退而把密钥明文存起来——那会让「只保存在本机」这句承诺失去意义。请检查系统是否设置了锁屏密码后再试。';
const NOT_SAVED = '密钥没有保存成功，请重新粘贴后再试一次。';

/*
 * Leads the user through choosing a provider, entering a key and picking a model. The card holds
 * the provider and the current step; `KeyForm` holds the rest through `useKeySetup`, which loads
 * models, tests the key and saves it. The step lives in the card because the provider chips must
 * be locked while the form is working. The form is mounted anew when the provider or its saved
 * model changes, so a typed key never carries over to another provider. Saving starts only from
 * the confirm button of `SafekeepingDialog`.
 */
import { useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import type { ByokProfile } from '@/ai/byokKeyStore';
import {
  type AppDialogApi,
  Button,
  Card,
  Chip,
  createThemedStyles,
  DisclosureNote,
  font,
  Icon,
  NavRow,
  radius,
  spacing,
  TextField,
  useAppTheme,
} from '@/components/ui';
import {
  AI_PROVIDER_CATALOG,
  type AiProviderId,
  API_KEY_PREFIX,
  OFFERED_AI_PROVIDER_IDS,
} from '@/contracts/aiProviderCatalog';
import { links } from '@/native/links';
import { CardHead, capabilityLabel } from './aiKeyParts';
import { Option } from './EngineChoiceCard';
import { SafekeepingDialog } from './SafekeepingDialog';
import { type SetupStep, useKeySetup } from './useKeySetup';

type KeySetupCardProps = {
  profile: ByokProfile | null;
  dialog: AppDialogApi;
  /** The user wants the new key to be used at once. */
  useOwnKey(): void;
};

/** From the provider over the key to the model. */
export function KeySetupCard({ profile, dialog, useOwnKey }: KeySetupCardProps) {
  useAppTheme();
  // The profile counts only at the first render: its provider is preselected, or else the first
  // one on offer. A profile that arrives later does not move the choice.
  const [chosen, setChosen] = useState<AiProviderId>(profile?.providerId ?? OFFERED_AI_PROVIDER_IDS[0]);
  // Set by the hook inside `KeyForm`, read here for the chips. Since it sits above the form, it
  // outlives a remount of it.
  const [step, setStep] = useState<SetupStep>('idle');
  // With a key saved for provider A and B chosen this is null, so the form treats B as having no
  // key. Going back to A brings the profile back.
  const saved = profile?.providerId === chosen ? profile : null;
  const { label } = AI_PROVIDER_CATALOG[chosen];

  function showApplyGuide() {
    const { steps, notes, consoleUrl } = AI_PROVIDER_CATALOG[chosen].apply;
    // `at` counts from zero, so two steps become "1. …" and "2. …" on lines of their own.
    const numbered = steps.map((text, at) => `${at + 1}. ${text}`).join('\n');
    dialog.showDialog({
      title: `怎么申请${label}的密钥`,
      message: `${numbered}\n\n${notes}`,
      icon: 'help-circle-outline',
      actions: [
        { label: '以后再说', tone: 'neutral', cancel: true },
        { label: '打开申请页', tone: 'primary', onPress: () => void links.open(consoleUrl).catch(() => undefined) },
      ],
    });
  }

  // A chip shows the provider's label up to the first full-width bracket, so "Name（note）" becomes
  // "Name"; its accessibility label keeps the whole. The key of the form joins provider and saved
  // model: saving model m for provider p turns "p " into "p m", which mounts a fresh form that
  // loads the models of the saved key. A new key saved with the same model leaves the key as it
  // is, so there the hook itself empties the field.
  return (
    <Card style={styles.card}>
      <CardHead
        icon="key-outline"
        title={profile ? '更换自己的密钥' : '配置自己的密钥'}
        text="选择服务商 → 填密钥 → 选模型并验证"
        badge="3 步"
      />
      <Text style={styles.label}>1　选择服务商</Text>
      <View role="radiogroup" aria-label="服务商" style={styles.chips}>
        {OFFERED_AI_PROVIDER_IDS.map((id) => (
          <Chip
            key={id}
            shared
            role="radio"
            label={AI_PROVIDER_CATALOG[id].label.split('（')[0]}
            accessibilityLabel={`选择服务商 ${AI_PROVIDER_CATALOG[id].label}`}
            selected={id === chosen}
            disabled={step !== 'idle'}
            onPress={() => setChosen(id)}
          />
        ))}
      </View>
      <View style={styles.guide}>
        <NavRow last icon="help-circle-outline" title={`还没有${label}的密钥？看怎么申请`} onPress={showApplyGuide} />
      </View>
      {/* What was typed and loaded belongs to one provider and to what is saved of it. */}
      <KeyForm
        key={`${chosen} ${saved?.modelId ?? ''}`}
        {...{ providerId: chosen, saved, step, setStep, dialog, useOwnKey }}
      />
    </Card>
  );
}

/**
 * The props are those of the hook plus `step`. The hook only sets the step and never reads it, so
 * it is taken off before the rest is handed on.
 */
function KeyForm({ step, ...setup }: Parameters<typeof useKeySetup>[0] & { step: SetupStep }) {
  useAppTheme();
  const { providerId, saved } = setup;
  const { label } = AI_PROVIDER_CATALOG[providerId];
  const { keyText, setKeyText, hasKey, directory, chosenModel, chooseModel, ...actions } = useKeySetup(setup);
  // A time and not a flag, because the dialog counts its reading time from it: opened at 10,000
  // ms, it can be confirmed from 15,000 ms. Each press stores a new time, so the wait starts over.
  const [openedAt, setOpenedAt] = useState<number | null>(null);
  const busy = step !== 'idle';
  // Undefined until a list is loaded, but the hint that depends on it is drawn only together with
  // a list.
  const canSee = directory?.models.some(
    ({ id, capabilities }) => id === chosenModel && capabilities.includes('vision'),
  );

  // The parts appear as the state allows: the reload button with a saved key, the models with a
  // directory, the save button with a typed key. Saving always takes the key from the field, since
  // a saved one is shown only masked. So when model a is saved, b is chosen and the field is
  // empty, there is a hint to enter the key again instead of a button. While the key is tested or
  // stored, `Working` replaces that button; while models load, the button stays but is disabled.
  return (
    <>
      <Text style={styles.label}>{saved ? '2　更换密钥' : '2　填入密钥'}</Text>
      <TextField
        value={keyText}
        onChangeText={setKeyText}
        secureTextEntry
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="off"
        editable={!busy}
        accessibilityLabel="API 密钥输入框"
        placeholder={`${API_KEY_PREFIX}…`}
        hint="粘贴后先点「获取可用模型」，我们会用这个密钥向厂商要一次模型列表。"
      />
      <Button
        full
        variant="secondary"
        icon="list-outline"
        label="获取可用模型"
        loading={step === 'loading_models'}
        disabled={busy || !hasKey}
        onPress={actions.loadModelsForNewKey}
      />
      {saved ? (
        <Button
          full
          variant="ghost"
          icon="refresh"
          label="用已保存的密钥重新获取模型"
          disabled={busy}
          onPress={actions.reloadSavedKeyModels}
        />
      ) : null}
      {directory ? (
        <>
          <Text style={styles.label}>3　选择模型</Text>
          {directory.degradedReason ? (
            <DegradedNote text={directory.degradedReason} />
          ) : (
            <Text style={styles.hint}>
              {`以下是刚从${label}拉到的当前主力模型。厂商上新或下架时这里会自动跟着变。`}
            </Text>
          )}
          <View role="radiogroup" aria-label="模型" style={styles.models}>
            {directory.models.map(({ id, capabilities }) => (
              <Option
                key={id}
                title={id}
                text={capabilities.map(capabilityLabel).join(' · ')}
                accessibilityLabel={`选择模型 ${id}`}
                selected={id === chosenModel}
                disabled={busy}
                onPress={() => chooseModel(id)}
              />
            ))}
          </View>
          <Text style={styles.hint}>
            {canSee
              ? '这个模型能读图：配好之后，聊天里的「让模型直接看图」会自动可用。'
              : '这个模型只处理文字。想让模型直接看图片，选一个带「读图」标记的模型。'}
          </Text>
          {saved && chosenModel !== saved.modelId && !hasKey ? (
            <Text style={styles.hint}>换成这个模型，需要在上面重新填一次密钥再保存。</Text>
          ) : null}
        </>
      ) : null}
      {step === 'verifying' || step === 'saving' ? (
        <Working text={step === 'verifying' ? '正在验证密钥…' : '保存中…'} />
      ) : hasKey ? (
        <Button full size="lg" label="验证并保存" disabled={busy} onPress={() => setOpenedAt(Date.now())} />
      ) : null}
      <DisclosureNote separated>
        保存前会用这个密钥向厂商发一次极短的请求，确认它真的能用（花费约等于零）。
        验证不通过就不会保存，你现有的配置不受影响。
      </DisclosureNote>
      <DisclosureNote>
        澄屿不代收、不代管、不代付任何费用；密钥的额度、账单与撤销都在你自己的厂商控制台。
      </DisclosureNote>
      <SafekeepingDialog openedAt={openedAt} onClose={() => setOpenedAt(null)} onConfirm={actions.save} />
    </>
  );
}

/** Stands where the button was that began it. */
function Working({ text }: { text: string }) {
  const { colors } = useAppTheme();
  // "polite" lets a screen reader finish what it is saying before it speaks the change from
  // verifying to saving.
  return (
    <View accessibilityLiveRegion="polite" style={styles.working}>
      <ActivityIndicator size="small" color={colors.brand} />
      <Text style={styles.workingText}>{text}</Text>
    </View>
  );
}

/**
 * Takes the place of the sentence that calls the list freshly fetched. The models of the directory
 * are still listed below it and can be chosen.
 */
function DegradedNote({ text }: { text: string }) {
  const { colors } = useAppTheme();
  return (
    <View accessibilityLiveRegion="polite" style={styles.degraded}>
      <Icon name="warning-outline" size={18} color={colors.warning} />
      <Text style={[styles.hint, styles.fill]}>{text}</Text>
    </View>
  );
}

/**
 * `fill` is added to `hint` in the degraded note, so that a long reason wraps beside the icon.
 */
const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.md },
  fill: { flex: 1 },
  label: { marginTop: spacing.xs, fontSize: font.body, fontWeight: font.w_semibold, color: colors.ink },
  chips: { flexDirection: 'row', gap: spacing.sm },
  guide: { borderRadius: radius.md, backgroundColor: colors.cardTint, overflow: 'hidden' },
  models: { gap: spacing.sm },
  hint: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  working: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
    minHeight: 52,
    borderRadius: radius.md,
    backgroundColor: colors.brandTint,
  },
  workingText: { fontSize: font.h3, fontWeight: font.w_semibold, color: colors.brandDark },
  degraded: {
    flexDirection: 'row',
    gap: spacing.sm,
    padding: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.warningTint,
  },
}));

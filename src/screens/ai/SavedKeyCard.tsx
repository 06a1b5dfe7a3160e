/*
 * Shows the saved key in masked form with its provider, model and capabilities, and offers to
 * delete it from the phone. Deleting runs through a confirmation, then `clearByokForAccount`.
 * Success is not announced here; only a failed deletion brings a notice, since the user must know
 * that the key is still there.
 */
import { Text, View } from 'react-native';
import type { ByokProfile } from '@/ai/byokKeyStore';
import { clearByokForAccount } from '@/ai/byokRuntime';
import {
  type AppDialogApi,
  Button,
  Card,
  Chip,
  createThemedStyles,
  font,
  Icon,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { AI_PROVIDER_CATALOG } from '@/contracts/aiProviderCatalog';
import { useBusyAction } from '@/core/react';
import { useAuth } from '@/session/authContext';
import { capabilityLabel } from './aiKeyParts';

/** The key that is kept on this phone, and the way to take it off. */
export function SavedKeyCard({
  profile,
  inUse,
  dialog,
}: {
  profile: ByokProfile;
  /** While the platform's model answers, the key only lies ready. */
  inUse: boolean;
  dialog: AppDialogApi;
}) {
  const { colors } = useAppTheme();
  // Deleting needs the id, because the key is cleared for one account.
  const { accountId: userId } = useAuth();
  const { busy, run } = useBusyAction();
  const { label } = AI_PROVIDER_CATALOG[profile.providerId];

  // The question is part of what `run` is given, so it belongs to the same busy action as the
  // deletion.
  const remove = () =>
    run(async () => {
      const confirmed = await dialog.confirmDialog({
        title: '删除本机保存的密钥？',
        message: `删除后，需要模型的功能会回到「未配置」状态，仍会保留各自的基础能力。你在${label}控制台的密钥不受影响。`,
        confirmLabel: '删除',
        destructive: true,
      });
      // The order matters: the deletion is called only after a yes and with an account at hand. A
      // no, a missing account or a successful deletion all end here quietly; a falsy result goes
      // on to the notice.
      if (!confirmed || !userId || (await clearByokForAccount(userId))) return;
      dialog.showNotice({
        title: '密钥还在这台手机上',
        message: '系统安全存储这次没有删掉它，请再试一次。着急的话，可以先去厂商控制台撤销这个密钥。',
        tone: 'danger',
      });
    });

  // `inUse` changes the words only; the icon and the delete button are the same either way.
  return (
    <Card style={styles.card}>
      <View style={styles.line}>
        <Icon name="checkmark-circle" size={20} color={colors.success} />
        <Text accessibilityRole="header" style={styles.state}>
          {inUse ? '当前使用' : '已保存，随时可用'}
        </Text>
      </View>
      <View style={styles.texts}>
        <Text style={styles.model}>{`${label} · ${profile.modelId}`}</Text>
        <Text style={styles.key}>{`密钥 ${profile.maskedKey}`}</Text>
      </View>
      <View style={styles.chips}>
        {profile.capabilities.map((capability) => (
          <Chip key={capability} label={capabilityLabel(capability)} />
        ))}
      </View>
      <Button full variant="danger" icon="trash-outline" label="删除本机保存的密钥" loading={busy} onPress={remove} />
    </Card>
  );
}

/**
 * Tabular figures give the digits of the masked key equal width.
 */
const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.md },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  state: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.successText },
  texts: { gap: spacing.xs },
  model: { fontSize: font.h3, lineHeight: 23, fontWeight: font.w_semibold, color: colors.ink },
  key: { fontSize: font.small, color: colors.muted, fontVariant: ['tabular-nums'] },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
}));

/*
 * Asks the user to confirm a new name for the pet, with its price, and sends it to the server on
 * confirmation. The card keeps no name of its own: the parent passes the proposal in and learns
 * the result through onRenamed, or through onDismiss if the user declines. While the request runs,
 * busy disables both buttons, so the card can't be dismissed halfway.
 */
import { Text, View } from 'react-native';
import { api } from '@/api';
import type { PetRenaming } from '@/api/endpoints/pet';
import {
  type AppDialogApi,
  accentWash,
  Button,
  createThemedStyles,
  font,
  radius,
  spacing,
  useAppTheme,
  userFacingErrorMessage,
} from '@/components/ui';
import { useBusyAction } from '@/core/react';

export type RenameCardProps = {
  token: string | null;
  /** The name that the pet has understood. */
  proposal: string;
  /** In coins; 0 is a gift. */
  cost: number;
  /**
   * Called only after the server has accepted the name, with the pet as it answered.
   */
  onRenamed(pet: PetRenaming): void;
  onDismiss(): void;
  showToast(text: string): void;
  showNotice: AppDialogApi['showNotice'];
};

/** Asks before the pet is called by another name. */
export function RenameCard({ token, proposal, cost, onRenamed, onDismiss, showToast, showNotice }: RenameCardProps) {
  useAppTheme();
  const { busy, run } = useBusyAction();
  const rename = () =>
    run(async () => {
      // Without a session a tap ends here silently, with no request and no notice.
      if (!token) return;
      try {
        const pet = await api.setPetName(token, proposal);
        // The toast names what the server charged, not the cost prop, so a charge of 0 gives the
        // plain wording.
        showToast(pet.charged ? `改好啦，扣了 ${pet.charged} 金币～` : '改好啦～');
        onRenamed(pet);
      } catch (error) {
        const message = userFacingErrorMessage(error, '名字没有改动，待会儿再试一次～');
        showNotice({ title: '没能改名', tone: 'warning', message });
      }
    });
  return (
    <View accessibilityLiveRegion="polite" style={styles.card}>
      <Text style={styles.title}>{`要把我改名叫「${proposal}」吗？`}</Text>
      <Text style={styles.cost}>{cost > 0 ? `需 ${cost} 金币` : '首次免费'}</Text>
      <View style={styles.buttons}>
        <Button label="不改了" size="sm" variant="ghost" disabled={busy} onPress={onDismiss} />
        <Button label={busy ? '改名中…' : '确认改名'} size="sm" disabled={busy} onPress={() => void rename()} />
      </View>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  card: {
    gap: 2,
    marginHorizontal: spacing.md,
    marginTop: spacing.sm,
    padding: spacing.md,
    borderRadius: radius.lg,
    backgroundColor: accentWash(colors),
  },
  title: { fontSize: font.h3, lineHeight: 22, fontWeight: font.w_bold, color: colors.ink },
  cost: { fontSize: font.small, lineHeight: 19, color: colors.inkSoft },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: spacing.sm, marginTop: spacing.sm },
}));

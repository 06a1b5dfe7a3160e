/*
 * Shows two emergency numbers and, on a tap, asks for confirmation before handing a tel: link to
 * the phone. The dialogs belong to the caller, which passes in just the two functions needed here.
 */
import { View } from 'react-native';
import { type AppDialogApi, createThemedStyles, NavRow, RowGroup, spacing, useAppTheme } from '@/components/ui';
import { links } from '@/native/links';

/**
 * Each key is also the number that is shown and opened: '120' becomes tel:120, so a key must be
 * dialable as written.
 */
const SERVICES = {
  '12356': {
    name: '心理援助热线',
    message: '将打开手机拨号界面，号码为 12356，你可以在那里确认拨打或返回。',
  },
  '120': {
    name: '医疗急救',
    message: '将打开手机拨号界面，号码为 120。请仅在需要医疗急救时拨打。',
  },
};

/** Help that is never folded away. The app dials nothing itself. */
export function Hotlines({ settings }: { settings: Pick<AppDialogApi, 'confirmDialog' | 'showNotice'> }) {
  useAppTheme();

  async function confirmHotline(number: keyof typeof SERVICES) {
    const { name, message } = SERVICES[number];
    const question = { title: `打开${name} ${number}？`, message, confirmLabel: '打开拨号界面' };
    // Declining ends here, with no link opened.
    if (!(await settings.confirmDialog(question))) return;
    // If the link fails to open, the notice still gives the number to dial by hand.
    await links
      .open(`tel:${number}`)
      .catch(() =>
        settings.showNotice({ title: '无法打开拨号界面', message: `请打开手机电话应用，手动拨打 ${number}。` }),
      );
  }

  return (
    <View style={styles.hotlines}>
      <RowGroup title="需要帮助">
        <NavRow
          icon="heart-outline"
          title="心理援助热线 12356"
          subtitle="全国统一心理援助热线，遇到困难随时可拨"
          external
          onPress={() => confirmHotline('12356')}
        />
        <NavRow
          icon="medkit-outline"
          title="医疗急救 120"
          subtitle="仅在真实紧急情况（已经伤害自己 / 危及生命）时拨打"
          external
          last
          onPress={() => confirmHotline('120')}
        />
      </RowGroup>
    </View>
  );
}

const styles = createThemedStyles(() => ({ hotlines: { marginTop: spacing.lg } }));

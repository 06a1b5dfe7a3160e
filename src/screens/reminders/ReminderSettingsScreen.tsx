/*
 * Puts the reminder page together from care, permissions, quiet hours and two single switches. One
 * dialog is made here and handed to the parts that give notices, while `SettingsPage` draws its
 * layer. The care form and the chosen tab are held here and passed to `CareSection`; the other
 * parts load what they need themselves.
 */
import { useRoute } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { Text, View } from 'react-native';
import { createThemedStyles, font, SectionHeader, spacing, useAppDialog, useAppTheme } from '@/components/ui';
import { SettingsPage } from '../settings/SettingsPage';
import { CareSection, type CareTab } from './CareSection';
import { PermissionCards } from './PermissionCards';
import { FootprintQuestionCard, StudyCompanionCard } from './QuestionCards';
import { ReminderPrefsSection } from './ReminderPrefsSection';
import { useCareSettings } from './useCareSettings';

const CARDS = { gap: spacing.md };

/** Everything about what the pet may remind of and when. */
export function ReminderSettingsScreen() {
  useAppTheme();
  const dialog = useAppDialog();
  const { careTarget } = (useRoute().params ?? {}) as { careTarget?: unknown };
  // Route parameters may be missing or hold anything, so only the two known names are accepted and
  // the rest count as no wish.
  const wished = careTarget === 'self' || careTarget === 'partner' ? careTarget : null;
  const [tab, setTab] = useState<CareTab>(wished ?? 'self');
  const care = useCareSettings(dialog, ({ cycle, partner }) => {
    // A tab named by the route is kept. Otherwise the page opens on 'self' and moves to 'partner'
    // once the record shows that only partner care is on; with both on or both off it stays.
    if (!wished && partner.enabled && !cycle.enabled) setTab('partner');
  });
  return (
    <SettingsPage eyebrow="通知与关怀" title="珀珀关怀与提醒" layers={dialog.dialog}>
      <Text style={styles.lead}>
        周期关怀集中在一个入口里。你可以记录自己的周期，也可以设置不推断对方健康状态的伴侣关怀提醒；两种模式都默认关闭。
      </Text>
      <Section
        title="周期关怀"
        intro="选择当前要设置的对象。自己的周期日期属于敏感信息，关闭“我的周期”后会立即清除日期。"
      >
        <CareSection care={care} tab={tab} onChooseTab={setTab} />
      </Section>
      <View style={CARDS}>
        <PermissionCards showNotice={dialog.showNotice} />
      </View>
      <Section
        title="免打扰与提醒强度"
        intro="这两项决定澄屿普通通知什么时候响、到点没完成还补不补。设置保存在你的账号里，换设备重装后仍然有效。"
      >
        <ReminderPrefsSection dialog={dialog} />
      </Section>
      <View style={CARDS}>
        <FootprintQuestionCard />
        <StudyCompanionCard />
      </View>
    </SettingsPage>
  );
}

function Section({ title, intro, children }: { title: string; intro: string; children: ReactNode }) {
  return (
    <View style={CARDS}>
      <SectionHeader title={title} subtitle={intro} />
      {children}
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  lead: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
}));

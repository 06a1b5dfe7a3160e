/*
 * Draws the privacy rows: the person's own AI key, the data page, the export and two consents.
 * Each consent is a switch with a pressable note directly below it, and the note opens the full
 * explanation as a notice. Switch values, busy flags and handlers come from the settings object,
 * while the key's state comes from its own hook.
 */
import { useNavigation } from '@react-navigation/native';
import { Pressable, Text } from 'react-native';
import { useByokProfile } from '@/ai/byokRuntime';
import { createThemedStyles, font, iconSize, NavRow, RowGroup, SwitchRow, spacing, useAppTheme } from '@/components/ui';
import type { Settings } from './useSettings';

/**
 * One object gives the switch its title and the notice its title and text, so the explanation
 * opens under the name that was seen on the switch.
 */
const AI_CONSENT = {
  title: 'AI 智能服务授权',
  message:
    '用于你主动触发的 DeepSeek 生成，也允许安全筛查、去标识后的少量最终可见短片段进入澄屿内部人工审核候选。可随时关闭。',
};
/**
 * A consent separate from the one above: it has its own value, busy flag and handler, so changing
 * one does not block the switch of the other.
 */
const CONTRIBUTION = {
  title: '公共内容共创授权',
  message:
    '仅开启后可投稿珀珀彩蛋创意、生成个人知识树/知识卡片或主动生成公共题目。需要 AI 的具体功能仍单独检查 AI 智能服务授权；拒绝或关闭不影响彩蛋收集、已有内容和只读学习。',
};

export function PrivacyGroup({ settings }: { settings: Settings }) {
  const { navigate } = useNavigation();
  // With a profile the key row names its model; without one it invites the person to enter a key.
  const { profile } = useByokProfile();
  const { showNotice, exportBusy, handleExportData } = settings;
  // A switch is marked last although its note follows, because the two belong together and the
  // note closes the pair. The first note draws the dividing line itself through its line prop, and
  // the second ends the group and has none.
  return (
    <RowGroup>
      <NavRow
        icon="key-outline"
        title="AI 密钥（自带）"
        subtitle={profile ? `${profile.modelId} · 密钥只存在本机` : '填自己申请的密钥，解锁需要模型的功能'}
        onPress={() => navigate('AI密钥')}
      />
      <NavRow icon="shield-checkmark-outline" title="我的数据与隐私" onPress={() => navigate('我的数据与隐私')} />
      <NavRow
        icon="download-outline"
        title={exportBusy ? '导出中…' : '导出我的数据'}
        subtitle="聊天、记忆、计划、学习记录的完整副本"
        onPress={handleExportData}
      />
      <SwitchRow
        icon="shield-checkmark-outline"
        title={AI_CONSENT.title}
        last
        value={settings.aiAuthorized}
        disabled={settings.aiBusy}
        onValueChange={settings.onToggleAiConsent}
      />
      <ConsentNote
        text="主动触发的 AI 生成 · 可随时关闭 · 完整说明"
        label="查看 AI 智能服务授权完整说明"
        line
        onPress={() => showNotice(AI_CONSENT)}
      />
      <SwitchRow
        icon="people-circle-outline"
        title={CONTRIBUTION.title}
        last
        value={settings.publicContentContributionAuthorized}
        disabled={settings.contributionBusy}
        onValueChange={settings.onTogglePublicContribution}
      />
      <ConsentNote
        text="投稿与公共生成才需要 · 与 AI 授权相互独立 · 完整说明"
        label="查看公共内容共创授权完整说明"
        onPress={() => showNotice(CONTRIBUTION)}
      />
    </RowGroup>
  );
}

type ConsentNoteProps = { text: string; label: string; line?: boolean; onPress(): void };

/**
 * The label is what a screen reader announces. It names the consent in question, which the short
 * visible text does not do in full. In the style array, line is false or undefined when not wanted
 * and is then ignored.
 */
function ConsentNote({ text, label, line, onPress }: ConsentNoteProps) {
  useAppTheme();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.note, line && styles.line, pressed && styles.pressed]}
    >
      <Text style={styles.noteText}>{text}</Text>
    </Pressable>
  );
}

/**
 * The minimum height keeps the note easy to hit although its text is a single small line.
 */
const styles = createThemedStyles((colors) => ({
  note: {
    minHeight: 48,
    justifyContent: 'center',
    // Below the title of its switch.
    paddingLeft: spacing.lg + iconSize.lg + spacing.md,
    paddingRight: spacing.lg,
    paddingBottom: spacing.sm,
  },
  line: { borderBottomWidth: 1, borderBottomColor: colors.line },
  pressed: { backgroundColor: colors.cardTint },
  noteText: { fontSize: font.small, lineHeight: 18, color: colors.brand },
}));

import { createContext, useContext, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAppDialog } from '@/components/ui';
import { Icon } from '@/components/ui/Icon';
import { ModalLayer } from '@/components/ui/layers';
import { useResponsiveLayout } from '@/components/ui/responsive';
import { useAppTheme } from '@/components/ui/ThemeProvider';
import { createThemedStyles, font, iconSize, radius, spacing } from '@/components/ui/theme';
import { useBusyAction } from '@/core/react';
import { useExamLock } from '@/exam/ExamLockProvider';
import type { Destination } from '@/navigation/quickLinks';
import { StartOptions } from './onboarding/StartOptions';
import { onboardingPurposeKey } from './onboarding/startChoices';

/** Begins an exploration of a destination; the shell decides whether it is worth one. */
export const OnboardingExplorationContext = createContext<(destination: Destination | null) => void>(() => {});

export const useBeginOnboardingExploration = () => useContext(OnboardingExplorationContext);

export type OnboardingExplorationBarProps = {
  currentRouteName: string | null | undefined;
  onChoose(destination: Destination): void;
  onEnd(): void;
};

/** Lies under the app while someone tries things out: back to the choices, or enough. */
export function OnboardingExplorationBar({ currentRouteName, onChoose, onEnd }: OnboardingExplorationBarProps) {
  const { colors } = useAppTheme();
  const { bottom } = useSafeAreaInsets();
  const { locked } = useExamLock();
  const { confirmDialog, dialog } = useAppDialog();
  const ending = useBusyAction();
  const [choosing, setChoosing] = useState(false);
  const chosen = useRef(false);

  function openChoices() {
    chosen.current = false;
    setChoosing(true);
  }

  function choose(destination: Destination) {
    if (chosen.current) return;
    chosen.current = true;
    setChoosing(false);
    if (onboardingPurposeKey(destination) !== currentRouteName) onChoose(destination);
  }

  async function end() {
    const confirmed = await confirmDialog({
      title: '结束这次探索？',
      message:
        '结束后可以正常使用澄屿，已保存的记录和学习进度都会保留。以后想再看看，可前往「设置 → 新手使用教程」重新打开引导。',
      confirmLabel: '结束探索',
      cancelLabel: '继续探索',
    });
    if (confirmed) onEnd();
  }

  if (locked) return null;
  return (
    <View style={[styles.bar, { paddingBottom: Math.max(bottom, spacing.sm) }]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="返回选择其他功能"
        onPress={openChoices}
        style={({ pressed }) => [styles.back, pressed && styles.pressed]}
      >
        <Icon name="compass-outline" size={iconSize.xl} color={colors.brand} />
        <View style={styles.words}>
          <Text style={styles.backText}>返回选择</Text>
          <Text style={styles.backHint}>试试其他功能</Text>
        </View>
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="结束新手探索"
        onPress={() => void ending.run(end)}
        style={({ pressed }) => [styles.end, pressed && styles.pressed]}
      >
        <Text style={styles.endText}>结束探索</Text>
      </Pressable>
      <Choices visible={choosing} onClose={() => setChoosing(false)} onChoose={choose} />
      {dialog}
    </View>
  );
}

function Choices({
  visible,
  onClose,
  onChoose,
}: {
  visible: boolean;
  onClose(): void;
  onChoose(destination: Destination): void;
}) {
  useAppTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { gutter } = useResponsiveLayout();
  return (
    <ModalLayer visible={visible} onRequestClose={onClose} animation="slide" label="返回选择" scrim={false}>
      <View style={[styles.sheet, { paddingTop: top }]}>
        <View style={[styles.sheetTop, { paddingHorizontal: gutter }]}>
          <Text accessibilityRole="header" style={styles.title}>
            返回选择
          </Text>
          <Pressable
            accessibilityRole="button"
            onPress={onClose}
            style={({ pressed }) => [styles.resume, pressed && styles.pressed]}
          >
            <Text style={styles.resumeText}>继续当前体验</Text>
          </Pressable>
        </View>
        <ScrollView
          contentContainerStyle={{
            paddingTop: spacing.sm,
            paddingHorizontal: gutter,
            paddingBottom: bottom + spacing.xxl,
          }}
        >
          <View style={styles.column}>
            <Text style={styles.lead}>做到一半或完成后都可以换用途。关闭这里会继续刚才的操作。</Text>
            <StartOptions onDone={onChoose} />
            <Text style={styles.hint}>已保存的记录和学习进度都会保留。重要内容记得保存，随时也可以结束探索。</Text>
          </View>
        </ScrollView>
      </View>
    </ModalLayer>
  );
}

const styles = createThemedStyles((colors) => ({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingTop: spacing.sm,
    paddingHorizontal: spacing.md,
    borderTopWidth: 1,
    borderTopColor: colors.line,
    backgroundColor: colors.surface,
  },
  back: {
    flex: 1,
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingHorizontal: spacing.md,
    borderRadius: radius.md,
    backgroundColor: colors.brandTint,
  },
  words: { flex: 1 },
  backText: { color: colors.brandDark, fontSize: font.body, lineHeight: 20, fontWeight: font.w_semibold },
  backHint: { color: colors.muted, fontSize: font.tiny, lineHeight: 16 },
  end: { minHeight: 48, justifyContent: 'center', paddingHorizontal: spacing.md },
  endText: { color: colors.muted, fontSize: font.body, fontWeight: font.w_medium },
  pressed: { opacity: 0.7 },
  sheet: { flex: 1, backgroundColor: colors.bg },
  sheetTop: { minHeight: 56, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { color: colors.ink, fontSize: font.h1, lineHeight: 30, fontWeight: font.w_bold },
  resume: { minHeight: 44, justifyContent: 'center' },
  resumeText: { color: colors.brand, fontSize: font.body, fontWeight: font.w_semibold },
  column: { width: '100%', maxWidth: 560, alignSelf: 'center', gap: spacing.lg },
  lead: { color: colors.inkSoft, fontSize: font.body, lineHeight: 23 },
  hint: { color: colors.muted, fontSize: font.small, lineHeight: 20 },
}));

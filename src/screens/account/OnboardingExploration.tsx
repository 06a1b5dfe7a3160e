/*
 * Supplies the means to explore the app from a chosen starting point: a context through which a
 * screen begins an exploration, and the bar that accompanies it. The bar reports to its owner
 * through onChoose and onEnd and neither navigates nor stores anything itself. Its sheet offers
 * the choices over the current screen, so closing it leads back to what was being done.
 */
import { createContext, useContext, useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  accentWash,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  ModalLayer,
  radius,
  spacing,
  useAppDialog,
  useAppTheme,
} from '@/components/ui';
import { useBusyAction } from '@/core/react';
import { useExamLock } from '@/exam/ExamLockProvider';
import type { Destination } from '@/navigation/quickLinks';
import { StartPage } from './onboarding/StartPage';
import { onboardingPurposeKey } from './onboarding/startChoices';

/** Begins an exploration of a destination; the shell decides whether it is worth one. */
export const OnboardingExplorationContext = createContext<(destination: Destination | null) => void>(() => {});

/**
 * Outside a provider this yields the empty default function, so callers need no check.
 */
export const useBeginOnboardingExploration = () => useContext(OnboardingExplorationContext);

export type OnboardingExplorationBarProps = {
  /**
   * Compared with the key of a chosen purpose to tell whether the user is already there; null or
   * undefined matches no named purpose.
   */
  currentRouteName: string | null | undefined;
  onChoose(destination: Destination): void;
  /**
   * Called only after the user has confirmed the question.
   */
  onEnd(): void;
};

/** Lies under the app while someone tries things out: back to the choices, or enough. */
export function OnboardingExplorationBar({ currentRouteName, onChoose, onEnd }: OnboardingExplorationBarProps) {
  const { colors } = useAppTheme();
  const { top, bottom } = useSafeAreaInsets();
  const { locked } = useExamLock();
  const { confirmDialog, dialog } = useAppDialog();
  const ending = useBusyAction();
  const [choosing, setChoosing] = useState(false);
  // A ref, because a second tap can arrive before the sheet has closed; state would still show its
  // old value to that tap.
  const chosen = useRef(false);

  // Clears the mark of the last choice. Without that, the sheet would accept one choice and ignore
  // those of later openings.
  function openChoices() {
    chosen.current = false;
    setChoosing(true);
  }

  // Only the first tap of an opening counts, and the sheet closes in either case.
  function choose(destination: Destination) {
    if (chosen.current) return;
    chosen.current = true;
    setChoosing(false);
    // Choosing the purpose one is already in just closes the sheet. With currentRouteName 学习, a
    // destination whose key is 学习 calls nothing, whereas the chat does call onChoose.
    if (onboardingPurposeKey(destination) !== currentRouteName) onChoose(destination);
  }

  // The bar stays until the answer is there; declining leaves the exploration as it was.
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

  // Stands after all hooks, which must run in the same order on every render. During a lock the
  // sheet and the dialog disappear along with the bar.
  if (locked) return null;
  // The bottom padding is the larger of the device inset and spacing.sm, so the bar keeps some
  // room where the inset is 0 without adding both elsewhere.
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
      <ModalLayer
        visible={choosing}
        onRequestClose={() => setChoosing(false)}
        animation="slide"
        label="返回选择"
        scrim={false}
      >
        <View style={[styles.sheet, { paddingTop: top }]}>
          <StartPage
            title="返回选择"
            leave={{ label: '继续当前体验', onPress: () => setChoosing(false) }}
            lead="做到一半或完成后都可以换用途。关闭这里会继续刚才的操作。"
            hint="已保存的记录和学习进度都会保留。重要内容记得保存，随时也可以结束探索。"
            onChoose={choose}
          />
        </View>
      </ModalLayer>
      {dialog}
    </View>
  );
}

/**
 * The way back takes all the width that the end button leaves, and both are at least 48 high for
 * the finger.
 */
const styles = createThemedStyles((colors) => ({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingTop: spacing.sm,
    paddingHorizontal: spacing.md,
    borderTopWidth: StyleSheet.hairlineWidth,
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
    backgroundColor: accentWash(colors),
  },
  words: { flex: 1 },
  backText: { color: colors.brandDark, fontSize: font.body, lineHeight: 20, fontWeight: font.w_semibold },
  backHint: { color: colors.muted, fontSize: font.tiny, lineHeight: 16 },
  end: { minHeight: 48, justifyContent: 'center', paddingHorizontal: spacing.md },
  endText: { color: colors.muted, fontSize: font.body, fontWeight: font.w_medium },
  pressed: { opacity: 0.7 },
  sheet: { flex: 1, backgroundColor: colors.bg },
}));

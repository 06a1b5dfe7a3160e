/*
 * Decides whether an account still has the guide to read, shows it in a dialog and reports the
 * pending state to its owner. One effect does the deciding: it settles at once when there is no
 * account or something stands in the way, and otherwise reads the stored mark after a short wait.
 * Closing and navigating both go through the same path, which stores the mark before it reports
 * that nothing is pending.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAppConfig, useAppConfigInitialLoadReady } from '@/ai/appConfig';
import { lazyScreen } from '@/components/lazyScreen';
import { createThemedStyles, font, ModalLayer, radius, shadow, spacing, useAppTheme } from '@/components/ui';
import { isCurrentFeatureGuideSeen, markCurrentFeatureGuideSeen } from '@/onboarding/featureGuideSeen';
import { isReleaseAnnounced } from '@/tasks/releaseNotices';
import type { FeatureGuideDestination } from './featureGuide';

/**
 * The pages are imported apart from the dialog, so their code is loaded on demand rather than with
 * this module.
 */
const Tour = lazyScreen(async () => (await import('./FeatureGuideTour')).FeatureGuideTour);

/** Lets the screen that has just opened settle first. */
const PRESENT_AFTER_MS = 650;

export type FeatureGuideModalProps = {
  /** False while an account gate is open. */
  enabled: boolean;
  userId: string | null;
  onNavigate(destination: FeatureGuideDestination): void;
  /** Whether it is this guide's turn among everything that wants a word at start. */
  allowPresentation?: boolean;
  /** Tells whether the guide still waits to be shown or answered. */
  onPendingChange?(pending: boolean): void;
};

/** Shows an account what is new, once for each version of the guide. */
export function FeatureGuideModal({
  enabled,
  userId,
  onNavigate,
  allowPresentation = true,
  onPendingChange,
}: FeatureGuideModalProps) {
  const { appRelease } = useAppConfig();
  const configLoaded = useAppConfigInitialLoadReady();
  const [visible, setVisible] = useState(false);
  // The account that closed the guide during this mount. If storing the mark fails, a later run of
  // the effect still reads "not seen", and this ref then keeps the guide from opening again. It
  // holds one id, so another account is judged by its own mark.
  const closedFor = useRef<string | null>(null);
  const updateDue = Boolean(appRelease && isReleaseAnnounced(appRelease));

  // Each change of a dependency cancels the running wait and starts over. The owner should pass a
  // stable onPendingChange, because a new function on each render would restart the 650 ms each
  // time.
  useEffect(() => {
    const settle = (pending: boolean, show = false) => {
      onPendingChange?.(pending);
      setVisible(show);
    };
    if (!userId) return settle(false);
    // The guide is hidden but still counts as pending here, so whoever takes turns with it knows
    // that it has yet to speak.
    if (!enabled || !configLoaded || updateDue) return settle(true);
    let current = true;
    const timer = setTimeout(async () => {
      // Who cannot be remembered to have read it would be asked at every start.
      const seen = await isCurrentFeatureGuideSeen(userId).catch(() => true);
      const pending = !seen && closedFor.current !== userId;
      // Pending and visible are settled apart: an unread guide with allowPresentation false
      // reports true and stays hidden. When its turn comes, the effect runs again and opens it.
      // The current flag is needed because clearTimeout cannot stop a read that has already begun.
      if (current) settle(pending, pending && allowPresentation);
    }, PRESENT_AFTER_MS);
    return () => {
      current = false;
      clearTimeout(timer);
    };
  }, [userId, enabled, allowPresentation, configLoaded, updateDue, onPendingChange]);

  // The ref is set and the dialog hidden before the write, so a slow or failing store does not
  // hold the reader up. Pending turns false only after the write has ended, whether or not it
  // succeeded.
  async function close() {
    closedFor.current = userId;
    setVisible(false);
    if (userId) await markCurrentFeatureGuideSeen(userId).catch(() => undefined);
    onPendingChange?.(false);
  }

  // Waits for close, so the mark is written and the turn given up before the app moves to another
  // screen.
  async function open(destination: FeatureGuideDestination) {
    await close();
    onNavigate(destination);
  }

  return <FeatureGuideDialog visible={visible} onClose={close} onNavigate={open} />;
}

function FeatureGuideDialog({
  visible,
  onClose,
  onNavigate,
}: {
  visible: boolean;
  onClose(): void;
  onNavigate(destination: FeatureGuideDestination): void;
}) {
  useAppTheme();
  const { top, bottom } = useSafeAreaInsets();
  return (
    <ModalLayer
      visible={visible}
      onRequestClose={onClose}
      animation="fade"
      label="珀珀带你看看新变化"
      style={[styles.place, { paddingTop: top + spacing.lg, paddingBottom: bottom + spacing.lg }]}
    >
      <View style={styles.card}>
        <View style={styles.header}>
          <View style={styles.headings}>
            <Text accessibilityRole="header" style={styles.title}>
              珀珀带你看看新变化
            </Text>
            <Text style={styles.subtitle}>每页一个重点，随时可以跳过</Text>
          </View>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="跳过新功能导览"
            onPress={onClose}
            style={({ pressed }) => [styles.skip, pressed && styles.pressed]}
          >
            <Text style={styles.skipText}>跳过</Text>
          </Pressable>
        </View>
        <Tour onFinish={onClose} onNavigate={onNavigate} />
      </View>
    </ModalLayer>
  );
}

const styles = createThemedStyles((colors) => ({
  place: { alignItems: 'center', justifyContent: 'center', paddingHorizontal: spacing.lg },
  card: {
    width: '100%',
    maxWidth: 480,
    maxHeight: '92%',
    gap: spacing.lg,
    padding: spacing.xl,
    borderRadius: radius.xl,
    backgroundColor: colors.surface,
    ...shadow.float,
  },
  header: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.sm },
  headings: { flex: 1, gap: 2 },
  title: { color: colors.ink, fontSize: font.body, lineHeight: 21, fontWeight: font.w_semibold },
  subtitle: { color: colors.muted, fontSize: font.small, lineHeight: 19 },
  skip: {
    minWidth: 44,
    minHeight: 44,
    alignItems: 'flex-end',
    justifyContent: 'center',
    marginTop: -spacing.sm,
  },
  skipText: { color: colors.muted, fontSize: font.body, fontWeight: font.w_medium },
  pressed: { opacity: 0.6 },
}));

/*
 * Decides whether to remind the user to verify or add an e-mail address, and draws the card that
 * does it. useNudgeMemory loads what the device holds for the account; useEmailVerificationNudge
 * joins that with the session and the server's capabilities into one decision. Each answer goes
 * through change, which updates the memory and so leads to a new decision. The card holds no
 * state: its parent passes in the audience and wires the buttons to the hook's callbacks.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import {
  accentWash,
  Button,
  Card,
  createThemedStyles,
  font,
  Icon,
  iconSize,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { keyValue } from '@/native/keyValue';
import {
  decideEmailVerificationNudge,
  type EmailNudgeAudience,
  type EmailNudgeMemory,
  emailVerificationNudgeCopy,
  emailVerificationNudgeStorageKey,
  needsResolvedWriteback,
  parseEmailVerificationNudgeMemory,
  rememberEmailVerificationNudgeLater,
  rememberEmailVerificationNudgeOpened,
  rememberEmailVerificationNudgeResolved,
  rememberEmailVerificationNudgeShown,
} from '@/onboarding/emailNudge';
import { useAuth } from '@/session/authContext';
import { useAuthCapabilities } from './useAuthCapabilities';

/** What the device remembers for the signed-in account; null until it is known. */
function useNudgeMemory(accountId: string | null) {
  // The account id is kept beside the memory, so that what was loaded for one account is never
  // taken for another's.
  const [held, setHeld] = useState<{ accountId: string; memory: EmailNudgeMemory } | null>(null);
  // Holds the newest memory between renders. A second change made before React renders again then
  // builds on the first instead of overwriting it.
  const latest = useRef(held);
  const keep = (next: typeof held) => {
    latest.current = next;
    setHeld(next);
  };
  // biome-ignore lint/correctness/useExhaustiveDependencies: `keep` holds nothing of its own
  useEffect(() => {
    // Forgets the former account at once, also on sign-out, where nothing is loaded in its place.
    keep(null);
    if (!accountId) return;
    let current = true;
    keyValue
      .get(emailVerificationNudgeStorageKey(accountId))
      .catch(() => null)
      .then((stored) => {
        // A read that ends after the account changed or the component unmounted is dropped. A
        // failed read arrives here as null and goes through the parser like any other stored
        // value.
        if (current) keep({ accountId, memory: parseEmailVerificationNudgeMemory(stored) });
      });
    return () => {
      current = false;
    };
  }, [accountId]);

  /** Without a place to keep it, the change still counts until the app ends. */
  function change(remember: (memory: EmailNudgeMemory, time: number) => EmailNudgeMemory) {
    // Does nothing until the memory is loaded, so an early change cannot overwrite stored answers
    // that have not been read yet. The id check also stops a callback left from an earlier account
    // from writing to the present one.
    const before = latest.current;
    if (!before || before.accountId !== accountId) return;
    const memory = remember(before.memory, Date.now());
    keep({ accountId, memory });
    keyValue.set(emailVerificationNudgeStorageKey(accountId), JSON.stringify(memory)).catch(() => undefined);
  }

  // In the first render after a switch of accounts the effect has not run yet and held still
  // belongs to the former one; comparing the ids makes that null.
  return { memory: held?.accountId === accountId ? held.memory : null, change };
}

/** Whether the home screen should remind of the account's address, and how the reminder was answered. */
export function useEmailVerificationNudge() {
  const { user } = useAuth();
  const emailVerified = user?.emailVerified === true;
  const phoneVerified = user?.phoneVerified === true;
  const hasEmail = Boolean(user?.email);
  const { status, emailCode, canBindEmail } = useAuthCapabilities({ wanted: !emailVerified }).capabilities;
  const { memory, change } = useNudgeMemory(user?.id ?? null);

  // The clock is read only when one of the inputs changes. Time passing does not by itself bring
  // the card back while the screen stays as it is.
  const decision = useMemo(() => {
    // Null means not known yet, which differs from a decision that there is nobody to remind.
    // Outside the hook both look like a hidden card with audience 'none'.
    if (status === 'loading' || !memory) return null;
    const server = { emailDeliveryAvailable: emailCode, bindMissingEmailSupported: canBindEmail };
    const account = { ...server, hasEmail, emailVerified, phoneVerified };
    return decideEmailVerificationNudge({ account, memory, now: Date.now() });
  }, [status, emailCode, canBindEmail, memory, hasEmail, emailVerified, phoneVerified]);
  const audience: EmailNudgeAudience = decision?.audience ?? 'none';
  const visible = decision?.show === true;

  // biome-ignore lint/correctness/useExhaustiveDependencies: written once for each decision, which follows the memory
  useEffect(() => {
    // While the decision is pending the audience also reads 'none'. Without this check the account
    // could be marked as resolved before the server has answered.
    if (!decision || !memory) return;
    // Only the first showing is recorded here. The write changes the memory, which makes a new
    // decision and runs this effect again; the null check keeps that from going round in circles.
    if (visible && memory.lastShownAt === null) change(rememberEmailVerificationNudgeShown);
    if (audience === 'none' && needsResolvedWriteback(memory)) change(rememberEmailVerificationNudgeResolved);
  }, [decision]);

  return {
    visible,
    audience,
    /** The card was put off: each time it stays away for longer. */
    dismissLater: () => change(rememberEmailVerificationNudgeLater),
    /** The user went to the settings to see to it. */
    markOpened: () => change(rememberEmailVerificationNudgeOpened),
  };
}

export type EmailVerificationNudgeCardProps = {
  audience: EmailNudgeAudience;
  email?: string | null;
  onAccept(): void;
  onDismiss(): void;
};

/**
 * The cross and the "later" button both call onDismiss, so they count as the same answer.
 */
export function EmailVerificationNudgeCard({ audience, email, onAccept, onDismiss }: EmailVerificationNudgeCardProps) {
  const { colors } = useAppTheme();
  const copy = emailVerificationNudgeCopy(audience, email);
  return (
    <Card style={styles.card}>
      <View style={styles.header}>
        <View style={styles.bubble}>
          <Icon name="mail-outline" size={iconSize.lg} color={colors.brand} />
        </View>
        <Text accessibilityRole="header" style={styles.title}>
          {copy.title}
        </Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="以后再说，先收起这条提醒"
          hitSlop={6}
          onPress={onDismiss}
          style={({ pressed }) => [styles.close, pressed && styles.pressed]}
        >
          <Icon name="close" size={iconSize.lg} color={colors.muted} />
        </Pressable>
      </View>
      <Text style={styles.message}>{copy.message}</Text>
      <View style={styles.actions}>
        <Button label={copy.laterLabel} variant="ghost" onPress={onDismiss} />
        <Button label={copy.confirmLabel} onPress={onAccept} style={styles.confirm} />
      </View>
    </Card>
  );
}

const styles = createThemedStyles((colors) => ({
  card: { gap: spacing.md },
  header: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  bubble: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: accentWash(colors),
  },
  title: { flex: 1, color: colors.ink, fontSize: font.h3, lineHeight: 23, fontWeight: font.w_bold },
  close: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.6 },
  message: { color: colors.inkSoft, fontSize: font.body, lineHeight: 23 },
  actions: { flexDirection: 'row', gap: spacing.sm },
  confirm: { flex: 1 },
}));

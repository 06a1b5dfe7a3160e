/*
 * Shared pieces from which the chat's skill cards are built: a frame, a row of action buttons and
 * a head with a status pill. Data comes in as props and a press goes out through onAction with the
 * whole action, so nothing here keeps state of its own. Two separate lookups drive the drawing:
 * tokenStates decides button by button whether an action is busy, while the single state given to
 * DraftHead picks the pill's colours and word. The function draftButtonLook returns makes the
 * confirm action the main button, and a navigate action too once the state is confirmed.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { type SkillTokenState, type SkillTokenStates, skillActionState } from '@/chat/skillCards';
import {
  Button,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  pageText,
  radius,
  shadow,
  spacing,
  useAppTheme,
} from '@/components/ui';
import type { ChatSkillAction, ChatSkillEnvelope } from '@/contracts/skillEnvelope';

/** What every card that settles a write is given. */
export type SkillDraftCardProps = {
  envelope: ChatSkillEnvelope;
  /** While a reply is awaited nothing can be pressed. */
  sending: boolean;
  tokenStates: SkillTokenStates;
  onAction(action: ChatSkillAction): void;
  /**
   * May be undefined. DraftHead, which takes a state of this same type, draws undefined as
   * pending, and draftButtonLook treats it as not yet confirmed.
   */
  confirmationState: SkillTokenState | undefined;
};

/** The card in its place below the reply. */
export function SkillFrame({
  label,
  style,
  children,
}: {
  /**
   * Read out as the name of the group and not drawn, so a sighted user sees only what the children
   * show.
   */
  label: string;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}) {
  useAppTheme();
  return (
    <View style={styles.place}>
      <View accessibilityLabel={label} role="group" style={[styles.card, style]}>
        {children}
      </View>
    </View>
  );
}

type ButtonLook = 'primary' | 'plain' | 'tint' | 'danger';
/**
 * Both plain and tint become the secondary variant. They differ in SkillButtons, which lays its
 * own border and surface colour over plain but leaves tint as Button draws it.
 */
const VARIANTS = { primary: 'primary', plain: 'secondary', tint: 'secondary', danger: 'danger' } as const;

type SkillButtonsProps = Pick<SkillDraftCardProps, 'sending' | 'tokenStates' | 'onAction'> & {
  actions: readonly ChatSkillAction[];
  /**
   * Asked once for each action at each drawing. One answer settles the variant, the extra style
   * and, through share, the width.
   */
  look(action: ChatSkillAction): ButtonLook;
  /** Takes what share of a line; as wide as its label without it. */
  share?(look: ButtonLook): `${number}%`;
};

/** The ways on from a card. */
export function SkillButtons({ actions, look, share, sending, tokenStates, onAction }: SkillButtonsProps) {
  useAppTheme();
  // With no actions the row is left out entirely, so the gap between the children of a SkillFrame
  // is not spent on an empty view.
  if (actions.length === 0) return null;
  return (
    <View style={styles.buttons}>
      {actions.map((action, at) => {
        // Busy belongs to one action, sending to the whole row. If one of two actions is busy,
        // only that button shows the waiting label and is disabled; while sending is true both are
        // disabled but keep their labels.
        const busy = skillActionState(action, tokenStates) === 'busy';
        // For example, danger gives the danger variant plus the danger border and surface from
        // styles; with share given, the button also grows from the basis share('danger') returns.
        const drawn = look(action);
        return (
          <Button
            // biome-ignore lint/suspicious/noArrayIndexKey: the server may send an id twice
            key={at}
            label={busy ? '处理中…' : action.label}
            accessibilityLabel={action.label}
            size="sm"
            variant={VARIANTS[drawn]}
            disabled={sending || busy}
            onPress={() => onAction(action)}
            style={[
              styles.button,
              drawn === 'plain' && styles.plain,
              drawn === 'danger' && styles.danger,
              share && { flexGrow: 1, flexBasis: share(drawn) },
            ]}
          />
        );
      })}
    </View>
  );
}

/** Once something is written, the way to it is the main one. */
export const draftButtonLook = (state: SkillTokenState | undefined) => (action: ChatSkillAction) =>
  action.kind === 'confirm' || (state === 'confirmed' && action.kind === 'navigate') ? 'primary' : 'plain';

/**
 * Each pair names theme colours, the text first and the ground second, and DraftHead relies on
 * that order. Pending and busy share their colours, so only the word tells them apart.
 */
const PILLS = {
  pending: ['warning', 'warningTint'],
  busy: ['warning', 'warningTint'],
  confirmed: ['successText', 'successTint'],
  cancelled: ['muted', 'cardTint'],
} as const;

/**
 * Tied to the keys of PILLS: a state added there makes the compiler ask each card for its word.
 */
export type DraftWords = Record<keyof typeof PILLS, string>;

type DraftHeadProps = {
  icon: IconName;
  color: string;
  tint: string;
  title: string;
  subtitle?: string;
  state: SkillTokenState | undefined;
  words: DraftWords;
};

/** What is to be written, and how far that is. */
export function DraftHead({ icon, color, tint, title, subtitle, state, words }: DraftHeadProps) {
  const { colors } = useAppTheme();
  // A missing state counts as pending, so the pill is never blank: undefined gives the warning
  // text on the warningTint ground, with words.pending.
  const shown: keyof DraftWords = state ?? 'pending';
  const [ink, ground] = PILLS[shown];
  return (
    <View style={styles.head}>
      <View style={[styles.bubble, { backgroundColor: tint }]}>
        <Icon name={icon} size={iconSize.lg} color={color} />
      </View>
      <View style={styles.headings}>
        <Text style={styles.title}>{title}</Text>
        {subtitle ? <Text style={styles.subtitle}>{subtitle}</Text> : null}
      </View>
      <View accessibilityLiveRegion="polite" style={[styles.pill, { backgroundColor: colors[ground] }]}>
        <Text style={[styles.pillText, { color: pageText(colors[ink], colors) }]}>{words[shown]}</Text>
      </View>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  // In line with the bubble above.
  place: { flexDirection: 'row', paddingLeft: 46, marginTop: spacing.xs, marginBottom: spacing.md },
  card: {
    flexShrink: 1,
    width: '100%',
    maxWidth: 560,
    gap: spacing.md,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: colors.line,
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
    ...shadow.card,
  },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  button: { alignSelf: 'auto', maxWidth: '100%' },
  plain: { borderWidth: 1, borderColor: colors.line, backgroundColor: colors.surface },
  danger: { borderWidth: 1, borderColor: colors.danger, backgroundColor: colors.surface },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  bubble: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center', borderRadius: 18 },
  headings: { flex: 1, minWidth: 0 },
  title: { fontSize: font.h3, lineHeight: 22, fontWeight: font.w_bold, color: colors.ink },
  subtitle: { fontSize: font.tiny, lineHeight: 16, color: colors.muted },
  pill: { paddingHorizontal: spacing.sm, paddingVertical: 3, borderRadius: radius.pill },
  pillText: { fontSize: font.tiny, lineHeight: 16, fontWeight: font.w_semibold },
}));

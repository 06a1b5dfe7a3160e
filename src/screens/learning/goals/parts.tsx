/*
 * Holds the small building blocks that the goal cards share: a folding card, a badge, a note with
 * an optional retry, and the style sheet they all draw on. None of them keeps state; what is open
 * and what a press does come from the parent. Colours and spacing come from the theme, and other
 * cards can use the exported styles to match.
 */
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import {
  Card,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  radius,
  spacing,
  useAppTheme,
} from '@/components/ui';

type FoldProps = {
  title: string;
  summary: string;
  icon?: IconName;
  /**
   * The parent owns this value and must change it in onToggle, or the card stays as it is. The
   * children are mounted only while it is true, so state they hold themselves is lost on closing.
   */
  open: boolean;
  onToggle(): void;
  /**
   * When it is left out, a screen reader falls back on the title and summary inside the button.
   */
  accessibilityLabel?: string;
  children?: ReactNode;
};

/** A card of which only the head shows until it is pressed. */
export function Fold({ title, summary, icon, open, onToggle, accessibilityLabel, children }: FoldProps) {
  const { colors } = useAppTheme();
  return (
    <Card style={text.stack}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={accessibilityLabel}
        accessibilityState={{ expanded: open }}
        aria-expanded={open}
        onPress={onToggle}
        style={({ pressed }) => [text.line, text.head, pressed && text.pressed]}
      >
        {icon ? <Icon name={icon} size={iconSize.lg} color={colors.brand} /> : null}
        <View style={text.fill}>
          <Text style={text.title}>{title}</Text>
          <Text style={text.small}>{summary}</Text>
        </View>
        <Icon name={open ? 'chevron-up' : 'chevron-down'} size={iconSize.md} color={colors.muted} />
      </Pressable>
      {open ? children : null}
    </Card>
  );
}

/**
 * These names are also keys of the style sheet below, because Badge looks its style up by tone. A
 * new tone needs an entry there with the same name.
 */
type Tone = 'brand' | 'gold' | 'success' | 'neutral';

export function Badge({ label, tone = 'brand' }: { label: string; tone?: Tone }) {
  // The result isn't needed, since the colours come from the shared styles and not from this
  // hook's return value.
  useAppTheme();
  // The base style sets no colours, so the tone that follows it supplies both the text colour and
  // the background.
  return <Text style={[text.badge, text[tone]]}>{label}</Text>;
}

/**
 * Without onRetry no button is drawn at all. The text prop is renamed inside the component because
 * the style sheet of this module has the same name.
 */
type NoteCardProps = { icon: IconName; title: string; text: string; onRetry?(): void };

/** Something of the page is not as it should be, and the rest of it goes on. */
export function NoteCard({ icon, title, text: detail, onRetry }: NoteCardProps) {
  const { colors } = useAppTheme();
  return (
    <View style={[text.line, text.note]}>
      <Icon name={icon} size={iconSize.xl} color={colors.warning} />
      <View style={text.fill}>
        <Text style={text.strong}>{title}</Text>
        <Text style={text.small}>{detail}</Text>
      </View>
      {onRetry ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`重试，${title}`}
          onPress={onRetry}
          style={({ pressed }) => [text.retry, pressed && text.pressed]}
        >
          <Text style={text.link}>重试</Text>
        </Pressable>
      ) : null}
    </View>
  );
}

/** The type and the spaces that all cards of this page share. */
export const text = createThemedStyles((colors) => ({
  stack: { gap: spacing.md },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
  head: { minHeight: 44 },
  fill: { flex: 1 },
  eyebrow: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  headline: { fontSize: font.h1, lineHeight: 30, fontWeight: font.w_bold, color: colors.ink },
  title: { fontSize: font.h3, lineHeight: 23, fontWeight: font.w_bold, color: colors.ink },
  strong: { fontSize: font.body, lineHeight: 22, fontWeight: font.w_semibold, color: colors.ink },
  body: { fontSize: font.body, lineHeight: 22, color: colors.inkSoft },
  small: { fontSize: font.small, lineHeight: 20, color: colors.muted },
  link: { fontSize: font.small, fontWeight: font.w_semibold, color: colors.brandDark },
  pressed: { opacity: 0.7 },
  rule: { height: 1, backgroundColor: colors.hairline },
  badge: {
    paddingHorizontal: spacing.sm,
    borderRadius: radius.sm,
    overflow: 'hidden',
    fontSize: font.tiny,
    lineHeight: 22,
    fontWeight: font.w_semibold,
  },
  brand: { color: colors.brandDark, backgroundColor: colors.brandTint },
  gold: { color: colors.gold, backgroundColor: colors.goldTint },
  success: { color: colors.success, backgroundColor: colors.successTint },
  neutral: { color: colors.muted, backgroundColor: colors.cardTint },
  note: { padding: spacing.md, borderRadius: radius.lg, backgroundColor: colors.goldTint },
  retry: { minWidth: 48, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
}));

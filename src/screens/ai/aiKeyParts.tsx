/*
 * Holds what the cards for AI keys share: the wording for model capabilities and the head of a
 * card.
 */
import { Text, View } from 'react-native';
import { createThemedStyles, font, Icon, type IconName, radius, spacing, useAppTheme } from '@/components/ui';
import { ownEntry } from '@/core/text';

const CAPABILITY_LABELS: Readonly<Record<string, string>> = {
  chat: '对话',
  vision: '读图',
  web_search: '联网检索',
  long_context: '长文本',
};

/**
 * 'vision' becomes its Chinese label; a capability without an entry is shown under its own name,
 * so a new one still gets a readable chip.
 */
export const capabilityLabel = (capability: string) => ownEntry(CAPABILITY_LABELS, capability) ?? capability;

/** The beginning of a card: what it is about, and a word on where things stand. */
export function CardHead({
  icon,
  title,
  text,
  badge,
}: {
  icon?: IconName;
  title: string;
  text?: string;
  badge?: string;
}) {
  const { colors } = useAppTheme();
  // Icon, badge and text are each left out when missing or empty. The ternaries give null there,
  // because a bare empty string outside a `Text` is an error in React Native.
  return (
    <View style={styles.head}>
      {icon ? (
        <View style={styles.bubble}>
          <Icon name={icon} size={20} color={colors.brand} />
        </View>
      ) : null}
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text accessibilityRole="header" style={styles.title}>
            {title}
          </Text>
          {badge ? <Text style={styles.badge}>{badge}</Text> : null}
        </View>
        {text ? <Text style={styles.text}>{text}</Text> : null}
      </View>
    </View>
  );
}

/**
 * `flex: 1` on `title` pushes the badge to the end of the line and lets a long title wrap. The
 * badge is itself a `Text`, so it needs `overflow` to have its background cut to the round
 * corners.
 */
const styles = createThemedStyles((colors) => ({
  head: { flexDirection: 'row', gap: spacing.md },
  bubble: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
  },
  texts: { flex: 1, gap: spacing.xs },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  title: { flex: 1, fontSize: font.h3, lineHeight: 23, fontWeight: font.w_semibold, color: colors.ink },
  badge: {
    paddingHorizontal: spacing.sm,
    paddingVertical: 3,
    borderRadius: radius.pill,
    backgroundColor: colors.brandTint,
    fontSize: font.tiny,
    fontWeight: font.w_semibold,
    color: colors.brandDark,
    overflow: 'hidden',
  },
  text: { fontSize: font.small, lineHeight: 20, color: colors.muted },
}));

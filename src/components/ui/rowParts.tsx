/*
 * Supplies what the rows of a settings page share: the head with icon, title and subtitle, the
 * hint for listeners and the style sheet. A row calls `useRowHint`, spreads `hint` on its
 * pressable element and hands `subtitleId` to `RowHead`, which puts it on the subtitle's text.
 * Only when both halves are used does the description point at an element that exists.
 */
import { useId } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { useAppTheme } from './ThemeProvider';
import { createThemedStyles, font, iconSize, radius, spacing } from './theme';
import { pageText } from './themeGrounds';

export type RowTone = 'default' | 'warning' | 'danger';

export type RowHeadProps = {
  title: string;
  subtitle?: string;
  icon?: IconName;
  tone?: RowTone;
  /** A dot at the icon: something is to be done there. */
  attention?: boolean;
};

/** Lets a listener hear a row's subtitle after its name. Browsers know no hints, but texts that describe others. */
export function useRowHint(subtitle: string | undefined) {
  const subtitleId = useId();
  // Without a subtitle no id is given, since `RowHead` then draws no text that could carry it.
  return { subtitleId, hint: { accessibilityHint: subtitle, 'aria-describedby': subtitle && subtitleId } };
}

/** The beginning of every row of a settings page: what it is about. */
export function RowHead({
  title,
  subtitle,
  subtitleId,
  icon,
  tone = 'default',
  attention,
}: RowHeadProps & { subtitleId?: string }) {
  const { colors } = useAppTheme();
  // As a title the warning colour goes through `pageText` and danger has a text colour of its own,
  // while the icons take the plain tones.
  const look = {
    default: { icon: colors.brand, title: colors.ink },
    warning: { icon: colors.warning, title: pageText(colors.warning, colors) },
    danger: { icon: colors.danger, title: colors.dangerText },
  }[tone];
  // A fragment, so that icon and texts become direct children of the caller's row and its `gap`
  // falls between them. The dot is placed against the icon's box, hence `attention` shows nothing
  // without an `icon`.
  return (
    <>
      {icon ? (
        <View>
          <Icon name={icon} size={iconSize.lg} color={look.icon} />
          {attention ? <View style={rowStyles.dot} /> : null}
        </View>
      ) : null}
      <View style={rowStyles.texts}>
        <Text style={[rowStyles.title, { color: look.title }]}>{title}</Text>
        {subtitle ? (
          <Text nativeID={subtitleId} style={rowStyles.subtitle}>
            {subtitle}
          </Text>
        ) : null}
      </View>
    </>
  );
}

/**
 * `texts` takes the free width and pushes what follows to the end of the row; `value` may shrink
 * and gets at most half of the row, so a long value cannot crowd out the title.
 */
export const rowStyles = createThemedStyles((colors) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: 52,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
  },
  line: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: colors.line },
  pressed: { backgroundColor: colors.cardTint },
  disabled: { opacity: 0.45 },
  texts: { flex: 1, gap: 2 },
  title: { fontSize: font.body, lineHeight: 21, fontWeight: font.w_medium },
  subtitle: { fontSize: font.small, lineHeight: 18, color: colors.muted },
  value: { flexShrink: 1, maxWidth: '50%', fontSize: font.small, textAlign: 'right', color: colors.muted },
  dot: {
    position: 'absolute',
    top: -2,
    right: -3,
    width: 8,
    height: 8,
    borderRadius: radius.pill,
    backgroundColor: colors.danger,
  },
}));

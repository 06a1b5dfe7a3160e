import glyphs from '@assets/generated/iconGlyphs.json';
import type allGlyphs from '@react-native-vector-icons/ionicons/glyphmaps/Ionicons.json';
import { memo } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { useStore } from '@/core/signals';
import { ICON_FONT, iconFontLoaded } from '@/native/iconFontLoader';
import { useAppTheme } from './ThemeProvider';
import { iconSize } from './theme';

export type IconName = keyof typeof allGlyphs;

/** Typed by their names alone: the map holds the icons that the source names, which is always enough. */
const codePoints: Partial<Record<IconName, number>> = glyphs;

export type IconProps = {
  /** Write names out as text (also in tables): the font is cut to the names found in the source. */
  name: IconName;
  size?: number;
  color?: string;
  /** Icons are decoration and hidden from screen readers, unless one alone carries a meaning. */
  label?: string;
  style?: StyleProp<TextStyle>;
};

export const Icon = memo(function Icon({ name, size = iconSize.lg, color, label, style }: IconProps) {
  const { colors } = useAppTheme();
  const loaded = useStore(iconFontLoaded);
  const codePoint = codePoints[name];
  return (
    <Text
      allowFontScaling={false}
      selectable={false}
      role={label ? 'img' : undefined}
      aria-label={label}
      aria-hidden={!label}
      importantForAccessibility={label ? 'yes' : 'no'}
      style={[
        styles.icon,
        { width: size, height: size, fontSize: size, lineHeight: size, color: color ?? colors.ink },
        style,
      ]}
    >
      {loaded && codePoint ? String.fromCodePoint(codePoint) : ''}
    </Text>
  );
});

const styles = StyleSheet.create({
  icon: { fontFamily: ICON_FONT, fontWeight: 'normal', fontStyle: 'normal', textAlign: 'center', flexShrink: 0 },
});

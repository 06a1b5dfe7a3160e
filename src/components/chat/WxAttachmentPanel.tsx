/*
 * Draws the row of attachment choices below the composer from one table of icon, label and handler
 * name. A press looks up the named handler among the props and calls it; the panel itself keeps no
 * state. It is memoised on its two sizes alone, which decides when new handlers reach it.
 */
import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { createThemedStyles, font, Icon, type IconName, radius, spacing, useAppTheme } from '@/components/ui';

type WxAttachmentPanelProps = {
  bottomPad: number;
  panelWidth: number;
  onPickLibrary(): void;
  onPickCamera(): void;
  onPickReference(): void;
};

/**
 * Each name must also be a prop of the panel, because a tile finds its function by this name. The
 * names serve as React keys too, so no two tiles may share one.
 */
type Handler = 'onPickLibrary' | 'onPickCamera' | 'onPickReference';

export const WX_ATTACHMENT_TILES: readonly (readonly [icon: IconName, label: string, handler: Handler])[] = [
  ['images-outline', '相册', 'onPickLibrary'],
  ['camera-outline', '拍摄', 'onPickCamera'],
  ['bookmarks-outline', '引用内容', 'onPickReference'],
];

/** What can go with a question, opened below the composer. Its handlers stay those of its last drawing. */
export const WxAttachmentPanel = memo(
  function WxAttachmentPanel({ bottomPad, panelWidth, ...handlers }: WxAttachmentPanelProps) {
    // The comparison at the end covers props only, so a change this hook reports still redraws the
    // panel. A new onPickCamera with the same bottomPad and panelWidth does not, so a handler must
    // not depend on values captured in a later render.
    const { colors } = useAppTheme();
    return (
      <View style={[styles.panel, { width: panelWidth, paddingBottom: bottomPad }]}>
        {WX_ATTACHMENT_TILES.map(([icon, label, handler]) => (
          <Pressable
            key={handler}
            accessibilityRole="button"
            accessibilityLabel={label}
            onPress={handlers[handler]}
            style={styles.place}
          >
            {({ pressed }) => (
              <>
                <View style={[styles.tile, pressed && styles.pressed]}>
                  <Icon name={icon} size={30} color={colors.ink} />
                </View>
                <Text style={styles.label}>{label}</Text>
              </>
            )}
          </Pressable>
        ))}
      </View>
    );
  },
  (before, after) => before.bottomPad === after.bottomPad && before.panelWidth === after.panelWidth,
);

/**
 * Each place takes a quarter of the width: three tiles leave the last quarter empty, and a fifth
 * would wrap to a new line.
 */
const styles = createThemedStyles((colors) => ({
  panel: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    rowGap: 16,
    paddingTop: 16,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.line,
    backgroundColor: colors.bg,
  },
  place: { width: '25%', alignItems: 'center', gap: 6 },
  tile: {
    width: 60,
    height: 60,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.lg,
    backgroundColor: colors.surface,
  },
  pressed: { opacity: 0.7, transform: [{ scale: 0.96 }] },
  label: { fontSize: font.small, lineHeight: 18, color: colors.inkSoft, paddingHorizontal: spacing.xs },
}));

/*
 * Draws the toolbar of care buttons under one label for screen readers. The buttons and their
 * states come ready from buildMipoCareActions on each render; this code adds only the look, the
 * spoken label and the countdown. A press hands the key of the action to the caller, which decides
 * what happens.
 */
import { Pressable, Text, View } from 'react-native';
import { ActivityCountdownText } from '@/components/pet/ActivityCountdownText';
import { createThemedStyles, font, Icon, spacing, useAppTheme, useResponsiveLayout } from '@/components/ui';
import { AppImage } from '@/native/AppImage';
import { formatActivityRemainingAccessibility } from '@/pet/activityTime';
import { buildMipoCareActions, type CareAction } from '@/pet/careRecovery';
import { HOME_ICONS } from '@/pet/homeIcons';
import type { Home } from '../useHomePet';

type MipoCareStripProps = {
  home: Home;
  busy: boolean;
  /** Countdowns tick only while somebody looks. */
  countdownActive: boolean;
  /**
   * Gets the key alone, also for an action that is running, so the caller has to tell starting
   * from stopping.
   */
  onPress(key: CareAction['key']): void;
};

/** The five kinds of care. */
export function MipoCareStrip({ home, busy, countdownActive, onPress }: MipoCareStripProps) {
  useAppTheme();
  const { pet, catalog, readOnly } = home;
  return (
    <View accessibilityRole="toolbar" accessibilityLabel="照料珀珀" style={styles.strip}>
      {buildMipoCareActions({ pet, catalog, catalogReadOnly: readOnly, busy }).map((action) => (
        <CareButton key={action.key} action={action} countdownActive={countdownActive} onPress={onPress} />
      ))}
    </View>
  );
}

type CareButtonProps = Pick<MipoCareStripProps, 'countdownActive' | 'onPress'> & { action: CareAction };

/**
 * Shows one action in its state. Fading needs disabled without active, so a running activity stays
 * in full colour even when its button can't be pressed.
 */
function CareButton({ action, countdownActive, onPress }: CareButtonProps) {
  const { colors } = useAppTheme();
  const { uiScale } = useResponsiveLayout();
  const { key, title, detail, active, disabled, locked, countdownTargetMs } = action;
  // Spoken counterpart of the countdown, worked out when the button renders. Without a target time
  // the value is falsy and drops out of the joined label.
  const left = countdownTargetMs && formatActivityRemainingAccessibility(countdownTargetMs, Date.now());
  // Active is asked first: an action that is both active and locked shows the stop sign, and the
  // badge colour follows the same order.
  const badge = active ? 'stop' : locked ? 'lock-closed' : null;
  // The picture and the corner radius derive from this size: a scale of 1.2 gives a well of 60, a
  // radius of 30 and a picture of 38.4.
  const well = Math.round(50 * uiScale);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[title, detail, left].filter(Boolean).join('，')}
      accessibilityState={{ disabled, selected: active }}
      disabled={disabled}
      onPress={() => onPress(key)}
      style={({ pressed }) => [styles.item, pressed && styles.pressed]}
    >
      <View
        style={[
          styles.well,
          { width: well, height: well, borderRadius: well / 2 },
          active && { backgroundColor: colors.brandTintStrong, borderColor: colors.brand },
          disabled && !active && styles.faint,
        ]}
      >
        <AppImage source={HOME_ICONS[key]} contentFit="contain" style={{ width: 0.64 * well, height: 0.64 * well }} />
        {badge ? (
          <View style={[styles.badge, { backgroundColor: active ? colors.danger : colors.muted }]}>
            <Icon name={badge} size={10} color={colors.white} />
          </View>
        ) : null}
      </View>
      <Text numberOfLines={1} style={[styles.title, active && styles.active]}>
        {title}
      </Text>
      {active ? (
        <ActivityCountdownText compact active={countdownActive} targetMs={countdownTargetMs} style={styles.time} />
      ) : null}
    </Pressable>
  );
}

/**
 * The items share the width evenly up to 96 each, and the strip centres them when room is left
 * over. The badge is positioned absolutely, so it overlaps the edge of the well without moving the
 * picture.
 */
const styles = createThemedStyles((colors) => ({
  strip: { flexDirection: 'row', alignSelf: 'stretch', justifyContent: 'center', gap: spacing.xs },
  item: { flex: 1, maxWidth: 96, alignItems: 'center', gap: 4, minHeight: 74 },
  pressed: { opacity: 0.7, transform: [{ scale: 0.96 }] },
  well: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: colors.glassBorder,
    backgroundColor: colors.glassStrong,
  },
  faint: { opacity: 0.55 },
  badge: {
    position: 'absolute',
    right: -2,
    bottom: -2,
    width: 18,
    height: 18,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { fontSize: font.small, color: colors.inkSoft },
  active: { fontWeight: font.w_bold, color: colors.brandDark },
  time: { fontSize: 11, fontVariant: ['tabular-nums'], color: colors.brandDark },
}));

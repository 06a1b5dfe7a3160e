/*
 * Draws the picture on a dock button and shows its focus by movement. DockRouteIcon chooses glyph
 * and colour from the route and passes the rest on to DockIcon, which places two SpringViews over
 * each other, the lens behind and the icon in front. Focus picks a constant pose for each, and
 * SpringView handles the way there.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/components/ui';
import type { TabRouteName } from '@/navigation/routes';
import { SpringView } from './SpringView';

const LENS_SHUT = { opacity: 0, scale: 0.76 };
const LENS_OPEN = { opacity: 1, scale: 1 };
/**
 * A negative y is upwards: with focus the icon climbs 2 and grows from 0.94 to 1.04.
 */
const FACE_AT_REST = { y: 0, scale: 0.94 };
const FACE_RAISED = { y: -2, scale: 1.04 };

type LensProps = {
  focused: boolean;
  reducedMotion: boolean;
  focusBackgroundColor: string;
  focusBorderColor: string;
};

/** An icon that rises a little while a lens of light opens behind it. */
export function DockIcon({
  focused,
  reducedMotion,
  focusBackgroundColor,
  focusBorderColor,
  children,
}: LensProps & { children: ReactNode }) {
  return (
    <View style={styles.stage}>
      <SpringView
        pose={focused ? LENS_OPEN : LENS_SHUT}
        reducedMotion={reducedMotion}
        style={[styles.lens, { backgroundColor: focusBackgroundColor, borderColor: focusBorderColor }]}
      />
      <SpringView pose={focused ? FACE_RAISED : FACE_AT_REST} reducedMotion={reducedMotion} style={styles.face}>
        {children}
      </SpringView>
    </View>
  );
}

/**
 * The excluded route is drawn by PawTrailIcon instead. A new tab name without an entry here fails
 * to compile.
 */
const ICONS: Record<Exclude<TabRouteName, '足迹'>, IconName> = {
  宠物: 'paw',
  聊天: 'chatbubble-ellipses',
  任务: 'checkbox',
  学习: 'school',
  记账首页: 'wallet',
};

export function DockRouteIcon({
  routeName,
  locked,
  color,
  mutedColor,
  size,
  ...lens
}: LensProps & { routeName: TabRouteName; locked: boolean; color: string; mutedColor: string; size: number }) {
  // The lock mutes a tab even while it has the focus; 学习 alone keeps the colour it was given.
  const shown = locked && routeName !== '学习' ? mutedColor : color;
  return (
    <DockIcon {...lens}>
      {routeName === '足迹' ? (
        <PawTrailIcon size={size} color={shown} />
      ) : (
        <Icon name={ICONS[routeName]} size={size} color={shown} />
      )}
    </DockIcon>
  );
}

/** Two paws on their way to the upper right. */
export function PawTrailIcon({ size, color }: { size: number; color: string }) {
  // Both paws scale with the box: at size 24 the lower one is 12 and the upper one just under 14.
  return (
    <View style={{ width: size, height: size }}>
      <View style={[styles.paw, { left: size * 0.02, bottom: size * 0.02, transform: [{ rotate: '-20deg' }] }]}>
        <Icon name="paw" size={size * 0.5} color={color} />
      </View>
      <View style={[styles.paw, { right: 0, top: 0, transform: [{ rotate: '16deg' }] }]}>
        <Icon name="paw" size={size * 0.58} color={color} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  stage: { width: 42, height: 34, alignItems: 'center', justifyContent: 'center' },
  lens: { position: 'absolute', width: 42, height: 34, borderRadius: 17, borderWidth: 1 },
  face: { width: 38, height: 34, borderRadius: 17, alignItems: 'center', justifyContent: 'center' },
  paw: { position: 'absolute' },
});

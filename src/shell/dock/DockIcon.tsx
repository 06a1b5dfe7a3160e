import { type ReactNode, useEffect, useRef } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/components/ui/Icon';
import { useNativeDriver } from '@/native/animation';
import type { TabRouteName } from '@/navigation/routes';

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
  const progress = useRef(new Animated.Value(focused ? 1 : 0)).current;
  useEffect(() => {
    const toValue = focused ? 1 : 0;
    if (reducedMotion) {
      progress.stopAnimation();
      progress.setValue(toValue);
      return;
    }
    const spring = Animated.spring(progress, {
      toValue,
      stiffness: 260,
      damping: 22,
      mass: 0.75,
      useNativeDriver,
    });
    spring.start();
    return () => spring.stop();
  }, [focused, progress, reducedMotion]);
  const between = (from: number, to: number) => progress.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
  return (
    <View style={styles.stage}>
      <Animated.View
        style={[
          styles.lens,
          {
            backgroundColor: focusBackgroundColor,
            borderColor: focusBorderColor,
            opacity: progress,
            transform: [{ scale: between(0.76, 1) }],
          },
        ]}
      />
      <Animated.View
        style={[styles.face, { transform: [{ translateY: between(0, -2) }, { scale: between(0.94, 1.04) }] }]}
      >
        {children}
      </Animated.View>
    </View>
  );
}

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

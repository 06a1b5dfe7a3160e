import { Pressable, Text } from 'react-native';
import { createThemedStyles, font, useAppTheme } from '@/components/ui';
import { PUBLIC_LINKS } from '@/legal/publicLinks';
import { links } from '@/native/links';

const { appIcp, lookup } = PUBLIC_LINKS.filing;

/** The number under which the app is filed with the authorities, where anyone can look it up. */
export function AppFilingLink() {
  useAppTheme();
  return (
    <Pressable
      accessibilityRole="link"
      accessibilityLabel={`澄屿 APP 备案号 ${appIcp}，点击查询`}
      hitSlop={8}
      onPress={() => links.open(lookup).catch(() => {})}
      style={({ pressed }) => [styles.link, pressed && styles.pressed]}
    >
      <Text style={styles.text}>{`${appIcp} · 点击查询`}</Text>
    </Pressable>
  );
}

const styles = createThemedStyles((colors) => ({
  link: { alignSelf: 'center' },
  pressed: { opacity: 0.55 },
  text: { color: colors.muted, fontSize: font.tiny, lineHeight: 18, textAlign: 'center' },
}));

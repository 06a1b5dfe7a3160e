/*
 * Draws the two avatars of a chat in boxes of the same size. The pet's mood is first turned into
 * the name of an animation, and MipoPicture then does the drawing; the user's side is drawn here.
 * Each avatar carries its margin on the side that faces the bubble: right for the pet, left for
 * the user.
 */
import { Text, View } from 'react-native';
import { type MipoChatAvatar, resolveMipoChatAvatarAnimation } from '@/chat/mipoChatAvatar';
import { createThemedStyles, font, spacing, useAppTheme } from '@/components/ui';
import { AppImage, type AppImageSource } from '@/native/AppImage';
import { MipoPicture } from './MipoPicture';

const SIZE = 38;
/**
 * On the pet's side this shows only for a picture that the user chose, as MipoPicture leaves it
 * off the bundled face.
 */
const RADIUS = 8;

/** The pet beside what it says. */
export function MipoAvatar({ avatar, mood }: { avatar: MipoChatAvatar; mood?: string }) {
  const { colors } = useAppTheme();
  return (
    <MipoPicture
      avatar={avatar}
      animation={resolveMipoChatAvatarAnimation(mood)}
      size={SIZE}
      radius={RADIUS}
      ground={colors.cardTint}
      style={styles.beforeBubble}
    />
  );
}

/** The user beside what they say: their photo, else a letter. */
export function UserAvatar({ source, letter }: { source: AppImageSource | null; letter: string }) {
  useAppTheme();
  // Without a photo the letter fills the same box. It ignores the system's font scale, because the
  // box keeps its 38 points and would not grow with it.
  if (source) return <AppImage source={source} style={[styles.me, styles.photo]} />;
  return (
    <View style={[styles.me, styles.initial]}>
      <Text allowFontScaling={false} style={styles.letter}>
        {letter}
      </Text>
    </View>
  );
}

const styles = createThemedStyles((colors) => ({
  beforeBubble: { marginRight: spacing.sm },
  me: { width: SIZE, height: SIZE, marginLeft: spacing.sm, borderRadius: RADIUS },
  photo: { backgroundColor: colors.cardTint },
  initial: { alignItems: 'center', justifyContent: 'center', backgroundColor: colors.brand },
  letter: { fontSize: font.h3, fontWeight: font.w_bold, color: colors.onBrand },
}));

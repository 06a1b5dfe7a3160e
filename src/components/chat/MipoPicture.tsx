import type { ImageStyle, StyleProp } from 'react-native';
import type { MipoChatAvatar } from '@/chat/mipoChatAvatar';
import { useAppTheme } from '@/components/ui';
import { AppImage } from '@/native/AppImage';
import { resolveBundledCharacterFaceSource } from '@/pet/pictures';

type MipoPictureProps = {
  avatar: MipoChatAvatar;
  animation?: string;
  size: number;
  /** Of the corners of a picture that the user chose; the pet's own face has none. */
  radius: number;
  /** Behind a picture of the user's until it is there. */
  ground: string;
  style?: StyleProp<ImageStyle>;
};

/** The pet as it speaks: the one drawing under every avatar of it. */
export function MipoPicture({ avatar, animation = 'idle', size, radius, ground, style }: MipoPictureProps) {
  useAppTheme();
  const box = { width: size, height: size };
  return avatar.kind === 'custom' ? (
    <AppImage source={avatar.uri} style={[box, { borderRadius: radius, backgroundColor: ground }, style]} />
  ) : (
    <AppImage
      source={resolveBundledCharacterFaceSource(avatar.skinId, animation)}
      contentFit="contain"
      style={[box, style]}
    />
  );
}

/*
 * Draws a wrapping row of links from PUBLIC_SOCIAL_LINKS, each with an icon and the names of
 * platform and profile. A press hands the address to the native link opener, and a failure there
 * ends in an alert.
 */
import { Pressable, Text, View } from 'react-native';
import {
  AppAlert,
  createThemedStyles,
  font,
  Icon,
  type IconName,
  iconSize,
  spacing,
  useAppTheme,
} from '@/components/ui';
import { PUBLIC_SOCIAL_LINKS } from '@/legal/publicLinks';
import { links } from '@/native/links';

/**
 * Taken from the list itself, so the type follows its entries.
 */
type SocialLink = (typeof PUBLIC_SOCIAL_LINKS)[number];

/** Never fails: an app that is not there is told in a dialog. */
export async function openSocialProfile({ url, platform }: Pick<SocialLink, 'url' | 'platform'>) {
  try {
    // The await matters: without it a rejected promise would slip past the catch, and the press
    // handler ignores the promise it gets.
    await links.open(url);
  } catch {
    AppAlert.alert(`暂时无法打开${platform}`, '请稍后重试。');
  }
}

/**
 * Any id other than douyin gets the book, so a channel added to the list is drawn without a change
 * here.
 */
export const socialChannelIcon = (id: string): IconName => (id === 'douyin' ? 'logo-tiktok' : 'book');

export function SocialChannelIcon({ id }: { id: string }) {
  const { colors } = useAppTheme();
  return <Icon name={socialChannelIcon(id)} size={iconSize.md} color={colors.brand} />;
}

/** Where to find the people behind the app. */
export function SocialFollowLinks({ showHeading = true }: { showHeading?: boolean }) {
  useAppTheme();
  return (
    <View>
      {showHeading ? <Text style={styles.heading}>关注我们</Text> : null}
      <View style={styles.row}>
        {PUBLIC_SOCIAL_LINKS.map((link) => (
          <Pressable
            key={link.id}
            accessibilityRole="link"
            accessibilityLabel={`打开${link.platform} · ${link.name}主页`}
            onPress={() => void openSocialProfile(link)}
            style={({ pressed }) => [styles.link, pressed && styles.pressed]}
          >
            <SocialChannelIcon id={link.id} />
            <Text style={styles.text}>{`${link.platform} · ${link.name}`}</Text>
          </Pressable>
        ))}
      </View>
    </View>
  );
}

/**
 * The minimum height of 48 keeps a link easy to hit although its text is small.
 */
const styles = createThemedStyles((colors) => ({
  heading: { color: colors.muted, fontSize: font.small, lineHeight: 18, textAlign: 'center' },
  row: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: spacing.lg },
  link: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 6 },
  text: { color: colors.inkSoft, fontSize: font.small },
  pressed: { opacity: 0.55 },
}));

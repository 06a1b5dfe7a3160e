import { PUBLIC_SOCIAL_LINKS } from '@/legal/publicLinks';
import { openSocialProfile } from './SocialFollowLinks';

/** For those who cannot help themselves: where to find the people behind the app. */
export const supportDialog = (title: string, message: string) => ({
  title,
  message,
  actions: [
    { label: '先不联系', cancel: true },
    ...PUBLIC_SOCIAL_LINKS.map((profile) => ({
      label: `${profile.platform} · ${profile.name}`,
      onPress: () => void openSocialProfile(profile),
    })),
  ],
});

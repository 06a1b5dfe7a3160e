import { Linking } from 'react-native';
import { checkedLink, type Links } from './links.types';

export const links: Links = {
  open: async (url) => void (await Linking.openURL(checkedLink(url))),
  subscribe(listener) {
    const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
    return () => subscription.remove();
  },
  launchUrl: () => Linking.getInitialURL(),
  openAppSettings: () => Linking.openSettings(),
  openLocationSettings: () => Linking.sendIntent('android.settings.LOCATION_SOURCE_SETTINGS'),
};

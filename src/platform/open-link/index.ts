import { Linking } from 'react-native';
import type { OpenLink } from './open-link';

export const openLink: OpenLink = async (url) => {
  await Linking.openURL(url);
};

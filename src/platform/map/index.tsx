import Constants from 'expo-constants';
import { isSunmi } from '../device-facts/is-sunmi';
import type { LoadMap } from './map';

/** Without a key in the build the map would stay grey. */
const hasKey = () => Constants.expoConfig?.extra?.googleMapsAndroidConfigured === true;

export const loadMap: LoadMap = async () => {
  // Google's services draw the map.
  if (isSunmi || !hasKey()) return null;
  try {
    return (await import('./google-map')).GoogleMap;
  } catch {
    // This build has no native half of the map.
    return null;
  }
};

import Constants from 'expo-constants';
import { deviceFacts } from '../device-facts';
import type { LoadMap } from './map';

/** Sunmi's terminals come without the services that draw the map. */
const isSunmi = () => deviceFacts.manufacturer?.toLowerCase() === 'sunmi';

/** Without a key in the build the map would stay grey. */
const hasKey = () => Constants.expoConfig?.extra?.googleMapsAndroidConfigured === true;

export const loadMap: LoadMap = async () => {
  if (isSunmi() || !hasKey()) return null;
  try {
    return (await import('./google-map')).GoogleMap;
  } catch {
    // This build has no native half of the map.
    return null;
  }
};

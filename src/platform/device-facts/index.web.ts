import Constants from 'expo-constants';
import type { DeviceFacts } from './device-facts';

const app = Constants.expoConfig;

/** A page runs the build that its server hands out: the same numbers as the app, and no store behind it. */
export const deviceFacts: DeviceFacts = {
  versionName: app?.version ?? null,
  buildNumber: String(app?.android?.versionCode ?? 1),
  manufacturer: '',
  brand: '',
  model: 'Browser',
  installerPackage: async () => '',
};

import type { DeviceFacts } from './device-facts';

/** A process is no installed app, and says nothing of the machine it runs on. */
export const deviceFacts: DeviceFacts = {
  versionName: '',
  buildNumber: '',
  manufacturer: '',
  brand: '',
  model: '',
  installerPackage: async () => '',
};

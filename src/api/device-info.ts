import { deviceFacts } from '../platform/device-facts';
import { log } from '../platform/log';

/** Facts help the cloud and the update check; a device that won't tell one goes on without it. */
function known(fact: string | null, missing: string): string {
  if (fact === null) log.warn(missing);
  return fact ?? '';
}

export const installedVersionName = (): string => known(deviceFacts.versionName, '[update] versionName non leggibile');

let version: string | undefined;

export const clientVersion = (): string => (version ??= installedVersionName() || 'unknown');

export const deviceInfo = {
  installedVersionCode: (): number =>
    Number.parseInt(known(deviceFacts.buildNumber, '[update] versionCode installato non leggibile'), 10) || 0,

  manufacturer: async (): Promise<string> => known(deviceFacts.manufacturer, '[update] produttore non leggibile'),

  /** The package name of the store that installed the app. */
  async installer(): Promise<string> {
    try {
      return known(await deviceFacts.installerPackage(), '[update] installer non leggibile');
    } catch (error) {
      log.warn('[update] installer non leggibile', error);
      return '';
    }
  },
};

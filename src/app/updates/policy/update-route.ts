import type { BuildSource, UpdateConfig } from './update-config';

const POS_APPLICATION_ID = process.env.EXPO_PUBLIC_POS_APPLICATION_ID || 'com.brimel.pos';
const SUNMI_MARKET_HOST = process.env.EXPO_PUBLIC_SUNMI_MARKET_HOST || 'woyou.market';
const PLAY_STORE_INSTALLER = 'com.android.vending';

/** Where this device installs a newer build from. */
export interface UpdateRoute {
  source: BuildSource;
  url: string;
  /** For a device on which nothing takes the first address. */
  fallback: string;
}

export function resolveUpdateRoute(
  { apkDownloadUrl }: Pick<UpdateConfig, 'apkDownloadUrl'>,
  manufacturer: string,
  installer: string,
): UpdateRoute {
  // Play signs with a key of its own, so nobody else's build installs over one of Play's.
  if (installer.trim() === PLAY_STORE_INSTALLER) {
    const url = `market://details?id=${POS_APPLICATION_ID}`;
    return { source: 'play', url, fallback: url };
  }
  if (manufacturer.trim().toUpperCase() === 'SUNMI') {
    const url = `market://${SUNMI_MARKET_HOST}/appDetail?packageName=${POS_APPLICATION_ID}`;
    return { source: 'sunmi', url, fallback: apkDownloadUrl };
  }
  return { source: 'apk', url: apkDownloadUrl, fallback: apkDownloadUrl };
}

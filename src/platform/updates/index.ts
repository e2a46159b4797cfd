import {
  addUpdatesStateChangeListener,
  checkForUpdateAsync,
  fetchUpdateAsync,
  isEnabled,
  reloadAsync,
  type Manifest,
} from 'expo-updates';
import { NULL_OTA_CLIENT, type OtaClient } from './ota-client';

/** The publisher attaches it to an update; anything but a plain `true` lets the user choose the moment. */
function published(manifest: Manifest | undefined) {
  const extra = manifest && 'extra' in manifest ? (manifest.extra as { mandatory?: unknown } | undefined) : undefined;
  return { mandatory: extra?.mandatory === true };
}

const service: OtaClient = {
  async checkForUpdate() {
    const { isAvailable, manifest } = await checkForUpdateAsync();
    return isAvailable ? published(manifest) : null;
  },
  fetchUpdate: async () => published((await fetchUpdateAsync()).manifest),
  reload: () => reloadAsync(),
  onDownloadProgress(listener) {
    const subscription = addUpdatesStateChangeListener(({ context }) => listener(context.downloadProgress));
    return () => subscription.remove();
  },
};

export const otaClient = isEnabled ? service : NULL_OTA_CLIENT;

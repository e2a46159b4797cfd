import { nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import { brand, manufacturer, modelName } from 'expo-device';
import { NativeModules } from 'react-native';
import type { DeviceFacts } from './device-facts';

export const deviceFacts: DeviceFacts = {
  versionName: nativeApplicationVersion,
  buildNumber: nativeBuildVersion,
  manufacturer,
  brand,
  model: modelName,
  // No Expo package knows the installer. react-native-device-info does; its script half throws at load where the
  // native half is missing, so only the native half is asked. package.json must name it, though nothing imports it.
  installerPackage: async () => (await NativeModules.RNDeviceInfo?.getInstallerPackageName()) ?? null,
};

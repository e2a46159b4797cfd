import { hasPlatformFeatureAsync } from 'expo-device';
import { Linking } from 'react-native';
import { askCameraPermission } from './ask-permission';
import type { Camera, CameraFacing } from './camera';

export { CameraPreview } from './camera-preview';

const FEATURES: readonly [CameraFacing, string][] = [
  ['back', 'android.hardware.camera'],
  ['front', 'android.hardware.camera.front'],
];

export const camera: Camera = {
  async findCameras() {
    const found: CameraFacing[] = [];
    for (const [facing, feature] of FEATURES) if (await hasPlatformFeatureAsync(feature)) found.push(facing);
    // One that is plugged in faces nowhere.
    if (found.length === 0 && (await hasPlatformFeatureAsync('android.hardware.camera.any'))) found.push('back');
    return found;
  },
  requestPermission: askCameraPermission,
  openSettings: () => Linking.openSettings(),
};

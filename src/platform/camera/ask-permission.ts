import { Camera } from 'expo-camera';

export async function askCameraPermission(): Promise<boolean> {
  const known = await Camera.getCameraPermissionsAsync();
  return known.granted || (await Camera.requestCameraPermissionsAsync()).granted;
}

import { PermissionsAndroid, Platform } from 'react-native';

const { ACCESS_COARSE_LOCATION, BLUETOOTH_CONNECT, BLUETOOTH_SCAN } = PermissionsAndroid.PERMISSIONS;
/** Android 11 and older know no Bluetooth permissions to ask for, and would refuse them for ever. */
const PERMISSIONS =
  Number(Platform.Version) >= 31
    ? [BLUETOOTH_SCAN, BLUETOOTH_CONNECT, ACCESS_COARSE_LOCATION]
    : [ACCESS_COARSE_LOCATION];

export async function requestBluetoothPermissions(): Promise<boolean> {
  const answers = await PermissionsAndroid.requestMultiple(PERMISSIONS);
  return PERMISSIONS.every((permission) => answers[permission] === 'granted');
}

export async function hasBluetoothPermissions(): Promise<boolean> {
  const granted = await Promise.all(PERMISSIONS.map((permission) => PermissionsAndroid.check(permission)));
  return granted.every(Boolean);
}

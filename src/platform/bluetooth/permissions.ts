import { PermissionsAndroid, Platform } from 'react-native';

const { ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION, BLUETOOTH_CONNECT, BLUETOOTH_SCAN } =
  PermissionsAndroid.PERMISSIONS;

/** Android 11 and older know no Bluetooth permissions to ask for, and would refuse them for ever. */
const IS_OLD = Number(Platform.Version) < 31;
const TO_CONNECT = IS_OLD ? [ACCESS_COARSE_LOCATION] : [BLUETOOTH_SCAN, BLUETOOTH_CONNECT, ACCESS_COARSE_LOCATION];
/** Whoever sees the devices around knows where they are: without it the older ones find none, and don't say so. */
const TO_SEARCH = IS_OLD ? [ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION] : TO_CONNECT;

export async function requestBluetoothPermissions(toSearch = false): Promise<boolean> {
  const needed = toSearch ? TO_SEARCH : TO_CONNECT;
  const answers = await PermissionsAndroid.requestMultiple(needed);
  return needed.every((permission) => answers[permission] === 'granted');
}

export async function hasBluetoothPermissions(): Promise<boolean> {
  const granted = await Promise.all(TO_CONNECT.map((permission) => PermissionsAndroid.check(permission)));
  return granted.every(Boolean);
}

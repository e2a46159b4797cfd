import { NativeModules, PermissionsAndroid, Platform } from 'react-native';
import type { Bluetooth } from './bluetooth';

/** Spoken to directly: the JavaScript side of the module's package fails as soon as it is imported. */
const native = NativeModules.RNBluetoothClassic as {
  isBluetoothEnabled(): Promise<boolean>;
  connectToDevice(address: string, options: object): Promise<unknown>;
  writeToDevice(address: string, base64: string): Promise<boolean>;
  disconnectFromDevice(address: string): Promise<boolean>;
};

const { ACCESS_COARSE_LOCATION, BLUETOOTH_CONNECT, BLUETOOTH_SCAN } = PermissionsAndroid.PERMISSIONS;
/** Android 11 and older know no Bluetooth permissions to ask for, and would refuse them for ever. */
const PERMISSIONS =
  Number(Platform.Version) >= 31
    ? [BLUETOOTH_SCAN, BLUETOOTH_CONNECT, ACCESS_COARSE_LOCATION]
    : [ACCESS_COARSE_LOCATION];

export const bluetooth: Bluetooth = {
  async requestPermissions() {
    const answers = await PermissionsAndroid.requestMultiple(PERMISSIONS);
    return PERMISSIONS.every((permission) => answers[permission] === 'granted');
  },
  isEnabled: async () => native.isBluetoothEnabled(),
  connect: async (address) => void (await native.connectToDevice(address, {})),
  write: async (address, base64) => native.writeToDevice(address, base64),
  disconnect: async (address) => void (await native.disconnectFromDevice(address)),
};

import { NativeModules } from 'react-native';
import type { Bluetooth } from './bluetooth';
import { requestBluetoothPermissions } from './permissions';

/** Spoken to directly: the JavaScript side of the module's package fails as soon as it is imported. */
const native = NativeModules.RNBluetoothClassic as {
  isBluetoothEnabled(): Promise<boolean>;
  connectToDevice(address: string, options: object): Promise<unknown>;
  writeToDevice(address: string, base64: string): Promise<boolean>;
  disconnectFromDevice(address: string): Promise<boolean>;
};

export const bluetooth: Bluetooth = {
  requestPermissions: requestBluetoothPermissions,
  isEnabled: async () => native.isBluetoothEnabled(),
  connect: async (address) => void (await native.connectToDevice(address, {})),
  write: async (address, base64) => native.writeToDevice(address, base64),
  disconnect: async (address) => void (await native.disconnectFromDevice(address)),
};

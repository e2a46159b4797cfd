import { NativeModules } from 'react-native';
import { fromBase64 } from '../base64';
import type { TcpSocket } from '../tcp/tcp';
import type { Bluetooth } from './bluetooth';
import { openService } from './open-service';
import { requestBluetoothPermissions } from './permissions';

/** Spoken to directly: the JavaScript side of the module's package fails as soon as it is imported. */
const native = NativeModules.RNBluetoothClassic as { isBluetoothEnabled(): Promise<boolean> };

/** A printer without paper takes nothing any more, and would keep its line for ever. */
const WRITE_LIMIT_MS = 5000;

const lines = new Map<string, TcpSocket>();

export const bluetooth: Bluetooth = {
  requestPermissions: requestBluetoothPermissions,
  isEnabled: async () => native.isBluetoothEnabled(),
  connect: (address) =>
    new Promise((resolve, reject) => {
      const line = openService(address, 'serialPort', {
        connected() {
          lines.set(address, line);
          resolve();
        },
        failed: reject,
        closed() {
          if (lines.get(address) === line) lines.delete(address);
          reject(new Error(`${address} ha chiuso`));
        },
      });
    }),
  write: (address, base64) =>
    new Promise((resolve, reject) => {
      const line = lines.get(address);
      if (!line) return reject(new Error(`${address} non è collegato`));
      const limit = setTimeout(() => line.destroy(), WRITE_LIMIT_MS);
      line.write(fromBase64(base64), (error) => {
        clearTimeout(limit);
        resolve(error === null);
      });
    }),
  disconnect: async (address) => lines.get(address)?.destroy(),
};

import { DeviceEventEmitter, NativeModules } from 'react-native';
import { toBase64 } from '../base64';
import { hasBluetoothPermissions, requestBluetoothPermissions } from '../bluetooth/permissions';
import type { FoundDevice, HandsFree, PhonePipe, PipeEvents } from './hands-free';

/** Spoken to directly: the JavaScript side of the module's package fails as soon as it is imported. */
const native = NativeModules.RNBluetoothClassic as {
  getBondedDevices(): Promise<FoundDevice[]>;
  /** Resolves when the search is over. */
  startDiscovery(): Promise<unknown>;
  cancelDiscovery(): Promise<boolean>;
  pairDevice(address: string): Promise<FoundDevice>;
  openBluetoothSettings(): void;
  connectToDevice(address: string, options: object): Promise<unknown>;
  writeToDevice(address: string, base64: string): Promise<boolean>;
  readFromDevice(address: string): Promise<string | null>;
  disconnectFromDevice(address: string): Promise<boolean>;
} | null;

/** The connector is the app's own (dev/android). Latin 1 gives each byte one character. */
const TO_A_PHONE = {
  CONNECTOR_TYPE: 'handsFree',
  CONNECTION_TYPE: 'delimited',
  DELIMITER: '',
  DEVICE_CHARSET: 'ISO-8859-1',
};
const READ_EVERY_MS = 250;
/** Android looks around for 12 s, and never says so when another app came in front meanwhile. */
const SEARCH_LIMIT_MS = 20_000;

function phonesOver(module: NonNullable<typeof native>): HandsFree {
  async function openPipe(address: string, { received, closed }: PipeEvents): Promise<PhonePipe> {
    await module.connectToDevice(address, TO_A_PHONE);
    let isOpen = true;
    // The module can tell by itself what it hears, but kills the app when a phone hangs up before it is asked to.
    const read = async () => {
      try {
        const heard = await module.readFromDevice(address);
        if (heard) received(Uint8Array.from(heard, (character) => character.charCodeAt(0)));
        if (isOpen) setTimeout(read, READ_EVERY_MS);
      } catch {
        isOpen = false;
        closed();
      }
    };
    void read();
    return {
      // A phone that is gone is noticed by the next read.
      write: (bytes) => void module.writeToDevice(address, toBase64(bytes)).catch(() => {}),
      async close() {
        isOpen = false;
        await module.disconnectFromDevice(address).catch(() => {});
      },
    };
  }

  return {
    requestPermissions: requestBluetoothPermissions,
    hasPermissions: hasBluetoothPermissions,
    listPaired: async () => module.getBondedDevices(),
    async search(found) {
      const hearing = DeviceEventEmitter.addListener('DEVICE_DISCOVERED', ({ device }: { device: FoundDevice }) =>
        found(device),
      );
      let limit: ReturnType<typeof setTimeout>;
      const tooLong = new Promise((resolve) => (limit = setTimeout(resolve, SEARCH_LIMIT_MS)));
      try {
        await Promise.race([module.startDiscovery(), tooLong]);
      } finally {
        clearTimeout(limit!);
        hearing.remove();
      }
    },
    stopSearch: async () => void (await module.cancelDiscovery()),
    // A refusal comes as a device that isn't paired.
    pair: async (address) => (await module.pairDevice(address)).bonded,
    openSettings: () => module.openBluetoothSettings(),
    openPipe,
  };
}

/** Null on a device that was built without the module. */
export const handsFree = native && phonesOver(native);

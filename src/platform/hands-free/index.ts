import { DeviceEventEmitter, NativeModules } from 'react-native';
import { openService } from '../bluetooth/open-service';
import { hasBluetoothPermissions, requestBluetoothPermissions } from '../bluetooth/permissions';
import type { FoundDevice, HandsFree } from './hands-free';
import { pipeOver } from './pipe-over';

/** Spoken to directly: the JavaScript side of the module's package fails as soon as it is imported. */
const native = NativeModules.RNBluetoothClassic as {
  getBondedDevices(): Promise<FoundDevice[]>;
  /** Resolves when the search is over. */
  startDiscovery(): Promise<unknown>;
  cancelDiscovery(): Promise<boolean>;
  pairDevice(address: string): Promise<FoundDevice>;
  openBluetoothSettings(): void;
} | null;

/** Android looks around for 12 s, and never says so when another app came in front meanwhile. */
const SEARCH_LIMIT_MS = 20_000;

function phonesOver(module: NonNullable<typeof native>): HandsFree {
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
    openPipe: pipeOver((address, on) => openService(address, 'handsFree', on)),
  };
}

/** Null on a device that was built without the module. */
export const handsFree = native && phonesOver(native);

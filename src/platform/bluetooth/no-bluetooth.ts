import type { Bluetooth } from './bluetooth';

const absent = async () => {
  throw new Error('Bluetooth classic is out of reach here');
};

/** Where no program may speak to paired devices. */
export const noBluetooth: Bluetooth = {
  requestPermissions: async () => false,
  isEnabled: async () => false,
  connect: absent,
  write: absent,
  disconnect: absent,
};

import type { Nfc } from './nfc';

export const nfc: Nfc = {
  isSupported: async () => false,
  isOn: async () => false,
  watch: () => () => {},
  write: async () => {
    throw new Error('There are no tags here');
  },
};

import type { Nfc } from './nfc';

export const nfc: Nfc = { isSupported: async () => false };

import type { SunmiPrinter } from './sunmi-printer';

const absent = async () => {
  throw new Error('questo dispositivo non ha una stampante interna');
};

export const noSunmiPrinter: SunmiPrinter = { prepare: absent, sendRaw: absent, readState: absent };

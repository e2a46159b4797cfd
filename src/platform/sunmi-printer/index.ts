import { NativeModules } from 'react-native';
import { toBase64 } from '../base64';
import { CASH_DRAWER_KICK } from '../cash-drawer-kick';
import { isSunmi } from '../device-facts/is-sunmi';
import type { SunmiPrinter } from './sunmi-printer';

/** Of @mitsuharu/react-native-sunmi-printer-library, which package.json must name, though nothing imports it. */
const native = NativeModules.SunmiPrinterLibrary as {
  connect(): Promise<boolean>;
  printerInit(): Promise<boolean>;
  sendRAWData(base64: string): Promise<void>;
  updatePrinterState(): Promise<number>;
} | null;

const STATES: Readonly<Record<number, string>> = {
  1: 'funziona',
  2: 'in preparazione',
  3: 'comunicazione anomala',
  4: 'carta finita',
  5: 'surriscaldata',
  6: 'coperchio aperto',
  7: 'taglierina bloccata',
  8: 'taglierina ripristinata',
  9: 'tacca nera non trovata',
  505: 'nessuna stampante',
  507: 'aggiornamento del firmware non riuscito',
};

function service() {
  if (!native) throw new Error('servizio di stampa assente');
  return native;
}

export const sunmiPrinter: SunmiPrinter = {
  async prepare() {
    await service().connect();
    await service().printerInit();
  },
  sendRaw: async (base64) => service().sendRAWData(base64),
  async readState() {
    const state = await service().updatePrinterState();
    return { state, description: STATES[state] ?? `stato ${state}` };
  },
  // The package has no call of its own for it.
  ...(isSunmi && { openDrawer: async () => service().sendRAWData(toBase64(CASH_DRAWER_KICK)) }),
};

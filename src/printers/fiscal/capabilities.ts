import type { AdapterCapabilities } from './fiscal-make';
import { MAKES } from './makes';
import type { FiscalPrinterConfig, FiscalVendor } from './printer-config';

export const capabilitiesOf = (vendor: FiscalVendor): AdapterCapabilities => MAKES[vendor].capabilities;

/** Whether a document printed here has a digital copy to collect. What the printer was seen doing beats its settings. */
export function expectsDigitalCopy(
  { vendor, connection, ereceiptEnabled }: Pick<FiscalPrinterConfig, 'vendor' | 'connection' | 'ereceiptEnabled'>,
  observedMode: 'digital' | 'paper' | null,
): boolean {
  if (connection === 'internal' || !capabilitiesOf(vendor).digitalCopy) return false;
  return observedMode === null ? ereceiptEnabled : observedMode === 'digital';
}

import type { FiscalPrinterConfig, FiscalVendor } from './printer-config';

export interface AdapterCapabilities {
  restart: boolean;
  health: boolean;
  info: boolean;
  configure: boolean;
  digitalCopy: boolean;
  settings: boolean;
  zReport: boolean;
  ereceiptOutcomes: boolean;
}

const ON_EVERY_MAKE = { health: true, info: true, configure: true, digitalCopy: true, settings: true };
const ONLY_ON_EPSON = { restart: false, zReport: false, ereceiptOutcomes: false };

/** By make. A driver may still lack an operation, as the one of the built-in printer does. */
export const ADAPTER_CAPABILITIES: Record<FiscalVendor, AdapterCapabilities> = {
  epson: { ...ON_EVERY_MAKE, restart: true, zReport: true, ereceiptOutcomes: true },
  custom: { ...ON_EVERY_MAKE, ...ONLY_ON_EPSON },
  ditron: { ...ON_EVERY_MAKE, ...ONLY_ON_EPSON },
};

export const capabilitiesOf = (vendor: FiscalVendor): AdapterCapabilities => ADAPTER_CAPABILITIES[vendor];

/** Whether a document printed here has a digital copy to collect. What the printer was seen doing beats its settings. */
export function expectsDigitalCopy(
  { vendor, connection, ereceiptEnabled }: Pick<FiscalPrinterConfig, 'vendor' | 'connection' | 'ereceiptEnabled'>,
  observedMode: 'digital' | 'paper' | null,
): boolean {
  if (connection === 'internal' || !capabilitiesOf(vendor).digitalCopy) return false;
  return observedMode === null ? ereceiptEnabled : observedMode === 'digital';
}

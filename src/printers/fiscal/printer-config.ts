import type { VatMapping } from './documents/vat-mapping';

export const FISCAL_VENDORS = ['epson', 'custom', 'ditron'] as const;
export type FiscalVendor = (typeof FISCAL_VENDORS)[number];
/** "internal" is the printer built into a Custom Fusion till. */
export type FiscalConnection = 'network' | 'internal';

/** A fiscal printer that the till can talk to. */
export interface FiscalPrinterConfig {
  id: string;
  name: string;
  vendor: FiscalVendor;
  connection: FiscalConnection;
  model: string | null;
  /** Empty for a printer built into the till. */
  ip: string;
  /** Null for the one that the make uses. */
  port: number | null;
  /** How long a document may take. */
  timeoutMs: number;
  /** Replaces the path that the make uses. */
  endpoint: string | null;
  username: string | null;
  /** Never logged. */
  password: string | null;
  vatMapping: VatMapping;
  /** The department of VAT rates that the mapping lacks. */
  defaultVatRateCode: number | null;
  ereceiptEnabled: boolean;
  /** The cash drawer hangs on this printer. */
  autoOpenDrawer: boolean;
}

export function parseFiscalVendor(text: unknown): FiscalVendor | null {
  if (typeof text !== 'string') return null;
  const name = text.trim().toLowerCase();
  return FISCAL_VENDORS.find((vendor) => vendor === name) ?? null;
}

import type { CatalogFiscalPrinter } from '../../store/catalogue/records';
import { parseVatMappingJson } from './documents/vat-mapping';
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

export type ResolvedFiscalPrinter = { ok: true; config: FiscalPrinterConfig } | { ok: false; reason: string };

const DEFAULT_TIMEOUT_MS = 10_000;

export function parseFiscalVendor(text: unknown): FiscalVendor | null {
  if (typeof text !== 'string') return null;
  const name = text.trim().toLowerCase();
  return FISCAL_VENDORS.find((vendor) => vendor === name) ?? null;
}

/** The reason tells the operator why the printer can't be used and who can mend it. */
export function resolveFiscalPrinter(printer: CatalogFiscalPrinter): ResolvedFiscalPrinter {
  const unusable = (reason: string) => ({ ok: false as const, reason });
  const { connectionType } = printer;

  const vendor = parseFiscalVendor(printer.vendor);
  if (vendor === null) return unusable(unknownVendor(printer.vendor));
  if (connectionType === 'internal' && vendor !== 'custom') {
    return unusable('Solo le Custom Fusion hanno la stampante interna.');
  }
  if (connectionType !== 'network' && connectionType !== 'internal') {
    return unusable(`Questa stampante è collegata via ${connectionType}, e questa cassa parla solo con le RT in rete.`);
  }
  const ip = connectionType === 'network' ? (printer.ip?.trim() ?? '') : '';
  if (connectionType === 'network' && ip === '') {
    return unusable("Questa stampante non ha un indirizzo di rete: si imposta da Dispositivi, sull'amministrazione.");
  }
  const vatMapping = parseVatMappingJson(printer.vatMapping);
  if (vatMapping === null) {
    return unusable(
      'La tabella delle aliquote di questa stampante non è leggibile: senza, i reparti fiscali sarebbero indovinati.',
    );
  }
  return {
    ok: true,
    config: {
      id: printer.id,
      name: printer.name,
      vendor,
      connection: connectionType,
      model: printer.model,
      ip,
      port: connectionType === 'network' ? (printer.port ?? null) : null,
      timeoutMs: printer.timeoutMs ?? DEFAULT_TIMEOUT_MS,
      ...readHttpOptions(printer.httpXmlOptions),
      vatMapping,
      defaultVatRateCode: printer.defaultVatRateCode ?? null,
      ereceiptEnabled: printer.ereceiptEnabled ?? false,
      autoOpenDrawer: printer.autoOpenDrawer === true,
    },
  };
}

function unknownVendor(vendor: unknown): string {
  const name = typeof vendor === 'string' ? vendor.trim() : '';
  return name === ''
    ? "Questa stampante non dichiara la marca: la cassa non sa come parlarle. Si imposta da Dispositivi, sull'amministrazione."
    : `Marca «${name}» sconosciuta: la cassa sa parlare solo a Epson, Custom e Ditron. Si corregge da Dispositivi, sull'amministrazione.`;
}

function readHttpOptions(json: string | null) {
  let options: Record<string, unknown> | null = null;
  try {
    options = JSON.parse(json ?? '') as Record<string, unknown> | null;
  } catch {
    // The printer then works without them, or says itself that it wants a password.
  }
  const read = (name: string) => {
    const value = options?.[name];
    return typeof value === 'string' && value.trim() !== '' ? value.trim() : null;
  };
  const endpoint = read('endpoint');
  return {
    endpoint: endpoint?.startsWith('/') ? endpoint : null,
    username: read('username'),
    password: read('password'),
  };
}

import { parseJsonRecord } from '../../domain/json';
import type { CatalogFiscalPrinter } from '../../store/catalogue/records';
import { parseVatMappingJson } from './documents/vat-mapping';
import { MAKES } from './makes';
import { FISCAL_VENDORS, parseFiscalVendor, type FiscalPrinterConfig } from './printer-config';

export type ResolvedFiscalPrinter = { ok: true; config: FiscalPrinterConfig } | { ok: false; reason: string };

const DEFAULT_TIMEOUT_MS = 10_000;

/** The reason tells the operator why the printer can't be used and who can mend it. */
export function resolveFiscalPrinter(printer: CatalogFiscalPrinter): ResolvedFiscalPrinter {
  const unusable = (reason: string) => ({ ok: false as const, reason });
  const { connectionType } = printer;

  const vendor = parseFiscalVendor(printer.vendor);
  if (vendor === null) return unusable(unknownVendor(printer.vendor));
  if (connectionType === 'internal' && MAKES[vendor].drivers.internal === null) {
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
  const known = FISCAL_VENDORS.map((id) => MAKES[id].name);
  const name = typeof vendor === 'string' ? vendor.trim() : '';
  return name === ''
    ? "Questa stampante non dichiara la marca: la cassa non sa come parlarle. Si imposta da Dispositivi, sull'amministrazione."
    : `Marca «${name}» sconosciuta: la cassa sa parlare solo a ${known.slice(0, -1).join(', ')} e ${known.at(-1)}. Si corregge da Dispositivi, sull'amministrazione.`;
}

function readHttpOptions(json: string | null) {
  // Without any the printer works, or says itself that it wants a password.
  const options = parseJsonRecord(json);
  const read = (name: string) => {
    const value = options[name];
    return typeof value === 'string' && value.trim() !== '' ? value.trim() : null;
  };
  const endpoint = read('endpoint');
  return {
    endpoint: endpoint?.startsWith('/') ? endpoint : null,
    username: read('username'),
    password: read('password'),
  };
}

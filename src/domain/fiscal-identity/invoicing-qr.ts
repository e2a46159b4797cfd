import { joined } from '../joined';
import { isRecord, parseJson } from '../json';
import { splitStreetAndHouseNumber } from './street-address';
import { normalizeVatNumber } from './vat-number';

export interface InvoicingQrData {
  vatNumber: string | null;
  fiscalCode: string | null;
  businessName: string | null;
  sdiRecipientCode: string | null;
  pecEmail: string | null;
  legalStreet: string | null;
  legalHouseNumber: string | null;
  legalPostalCode: string | null;
  legalCity: string | null;
  legalProvince: string | null;
  legalCountry: string | null;
}

/** The code that businesses show from the tax office's app. Any other text gives null. */
export function parseInvoicingQr(text: string): InvoicingQrData | null {
  const code = sectionOf(parseJson(text));
  const party = sectionOf(code.anag);
  const delivery = sectionOf(code.SDI);
  const domicile = sectionOf(party.domFisc);

  const vatNumber = textIn(party.piva);
  const fiscalCode = textIn(party.cf);
  if (!vatNumber && !fiscalCode) return null;

  const street = textIn(domicile.ind);
  const address = street ? splitStreetAndHouseNumber(street) : null;
  const personName = joined(' ', textIn(party.nome), textIn(party.cognome));
  return {
    vatNumber: vatNumber && normalizeVatNumber(vatNumber, textIn(party.naz) ?? 'IT'),
    fiscalCode,
    businessName: textIn(party.denom) ?? (personName || null),
    sdiRecipientCode: textIn(delivery.cod),
    pecEmail: textIn(delivery.pec),
    legalStreet: address?.street ?? null,
    legalHouseNumber: address?.houseNumber ?? null,
    legalPostalCode: textIn(domicile.cap),
    legalCity: textIn(domicile.com),
    legalProvince: textIn(domicile.prov)?.toUpperCase() ?? null,
    legalCountry: textIn(domicile.naz)?.toUpperCase() ?? null,
  };
}

const sectionOf = (value: unknown) => (isRecord(value) ? value : {});

const textIn = (value: unknown) => (typeof value === 'string' && value.trim()) || null;

import type { CourtesyCopyPayload } from '../copy-payload';
import type { CopyCustomer } from '../copy-request';
import { BLANK, centred, left, type CopyItem } from './copy-layout';

type Known = string | null | undefined;
type Address = { [Part in `legal${'Street' | 'HouseNumber' | 'PostalCode' | 'City' | 'Province'}`]?: Known };

export const filled = (...texts: Known[]): string[] =>
  texts.map((text) => text?.trim() ?? '').filter((text) => text !== '');

export const streetLine = ({ legalStreet, legalHouseNumber }: Address): string =>
  filled(legalStreet, legalHouseNumber).join(', ');

const townLine = ({ legalPostalCode, legalCity, legalProvince }: Address): string =>
  filled(legalPostalCode, legalCity, legalProvince).join(' ');

/** Who sells. */
export function emitterHeader({ emitter, locationName }: CourtesyCopyPayload, email?: Known): CopyItem[] {
  const address = emitter ? [streetLine(emitter), townLine(emitter)] : [];
  return [
    ...filled(emitter?.businessName ?? locationName).map((name) => centred(name, 'heading')),
    ...filled(...address, email, emitter?.vatNumber).map((line) => centred(line)),
  ];
}

/** Who is invoiced. */
export function customerBlock(customer: CopyCustomer | null | undefined): CopyItem[] {
  if (!customer) return [];
  const { companyName, firstName, lastName, vatNumber, fiscalCode, sdiRecipientCode, pecEmail } = customer;
  const [name = filled(firstName, lastName).join(' ')] = filled(companyName);
  const address = filled(name, streetLine(customer), townLine(customer));
  const identity = [
    ...filled(vatNumber).map((number) => `pIVA ${number}`),
    ...filled(fiscalCode).map((code) => `C.F. ${code}`),
    ...filled(sdiRecipientCode, pecEmail).slice(0, 1),
  ];
  if (address.length + identity.length === 0) return [];
  return [
    left('Cliente:', 'heading'),
    ...address.map((line) => left(line)),
    ...(identity.length > 0 ? [BLANK] : []),
    ...identity.map((line) => left(line)),
  ];
}

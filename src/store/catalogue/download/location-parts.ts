import { PosRegisterLayoutsDocument, type RegisterLayoutsAnswer } from '../../../api/operations/menu/catalogue';
import {
  PosEmitterHeaderDocument,
  PosLocationFiscalProviderDocument,
  type FiscalProviderAnswer,
  type ServerEmitterHeader,
} from '../../../api/operations/payments/receipts';
import type { OperationDocument } from '../../../api/graphql-executor';
import type { LocalDb } from '../../local-db';
import { houseInstant } from '../../server-clock';
import { replaceCatalog } from '../catalogue-store';
import type { CatalogueRow } from '../replacement';

/** A part of the catalogue with a query of its own: when that fails, the till keeps the part it has. */
export interface LocationPart<Answer> {
  document: OperationDocument<Answer, { locationId: string }>;
  write(db: LocalDb, locationId: string, answer: Answer): void;
  warning: string;
}

export function writeReceiptProvider(
  db: LocalDb,
  locationId: string,
  { locationFiscalProvider: { receiptProvider } }: FiscalProviderAnswer,
): void {
  const payload = { id: locationId, receiptProvider: receiptProvider ?? null };
  replaceCatalog(db, 'receiptProvider', locationId, [{ id: locationId, payload }], houseInstant());
}

export function writeEmitterHeader(
  db: LocalDb,
  locationId: string,
  { emitterHeader }: { emitterHeader: ServerEmitterHeader | null },
): void {
  const header = emitterHeader && {
    ...emitterHeader,
    legalHouseNumber: emitterHeader.legalHouseNumber ?? null,
    legalProvince: emitterHeader.legalProvince ?? null,
  };
  replaceCatalog(
    db,
    'emitterHeader',
    locationId,
    [{ id: locationId, payload: { id: locationId, header } }],
    houseInstant(),
  );
}

export function writeRegisterLayouts(
  db: LocalDb,
  locationId: string,
  { registerLayouts: { locationLayoutJson, terminals } }: RegisterLayoutsAnswer,
): void {
  const rows: CatalogueRow<'registerLayout'>[] = terminals.map(({ terminalId, layoutJson }) => ({
    id: `terminal:${terminalId}`,
    payload: { json: layoutJson },
  }));
  if (locationLayoutJson !== null) rows.push({ id: 'location', payload: { json: locationLayoutJson } });
  replaceCatalog(db, 'registerLayout', locationId, rows, houseInstant());
}

export const RECEIPT_PROVIDER: LocationPart<FiscalProviderAnswer> = {
  document: PosLocationFiscalProviderDocument,
  write: writeReceiptProvider,
  warning: 'catalogo: canale degli scontrini non aggiornato',
};

export const EMITTER_HEADER: LocationPart<{ emitterHeader: ServerEmitterHeader | null }> = {
  document: PosEmitterHeaderDocument,
  write: writeEmitterHeader,
  warning: "catalogo: intestazione dell'esercente non aggiornata",
};

export const REGISTER_LAYOUTS: LocationPart<RegisterLayoutsAnswer> = {
  document: PosRegisterLayoutsDocument,
  write: writeRegisterLayouts,
  warning: 'catalogo: layout della cassa non aggiornato',
};

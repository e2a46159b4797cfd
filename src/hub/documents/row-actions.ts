import type { HubDeps } from '../../links/hub/hub-deps';
import { LEDGER_REASON_LOTTERY_REFUSED } from '../../print/ledger/ledger-reasons';
import { ACTION_IN_PROGRESS_TEXT, hubControlReason } from '../../print/texts/off-reasons';
import { hasPermission } from '../../store/permissions/active-permissions';
import type { PaymentRow } from './document-rows';

/** What the till and whoever is at it can do about documents. */
export interface DocumentRights {
  drivesRt: boolean;
  isFiscalHub: boolean;
  controlReason: string | null;
  discardReason: string | null;
  busy: boolean;
}

export const documentRights = (
  {
    db,
    locationId,
    fiscalPrinters,
    isFiscalHub,
  }: Pick<HubDeps, 'db' | 'locationId' | 'fiscalPrinters' | 'isFiscalHub'>,
  busy: boolean,
): DocumentRights => ({
  drivesRt: fiscalPrinters.length > 0,
  isFiscalHub: isFiscalHub(),
  controlReason: hubControlReason(db, locationId),
  discardReason: hasPermission(db, locationId, 'payment.refund')
    ? null
    : 'Scarta lo scontrino chi può rimborsare (cassiere o responsabile)',
  busy,
});

interface RowAction {
  label: string;
  isOffered(row: PaymentRow, rights: DocumentRights): boolean;
  /** Whoever may do it waits for the action under way, unless the printer's queue alone is asked. */
  needs: 'controlReason' | 'discardReason';
  isAtOnce?: true;
}

const hasFailed = ({ status }: PaymentRow) => status === 'failed';
/** A receipt is voided on the printer that issued it here, whoever drives that by now. */
const printsHere = (row: PaymentRow, { drivesRt }: DocumentRights) =>
  hasFailed(row) && (drivesRt || row.entry.kind === 'void');

export const ROW_ACTIONS = {
  urgent: {
    label: 'Mi serve subito',
    isOffered: ({ entry, status }) => entry.kind === 'receipt' && status === 'queued' && !entry.urgentAt,
    needs: 'controlReason',
    isAtOnce: true,
  },
  print: { label: 'Stampa ora', isOffered: printsHere, needs: 'controlReason' },
  lottery: {
    label: 'Ristampa senza codice',
    isOffered: (row, rights) => printsHere(row, rights) && row.entry.error === LEDGER_REASON_LOTTERY_REFUSED,
    needs: 'controlReason',
  },
  record: { label: 'Registra come stampato', isOffered: hasFailed, needs: 'controlReason' },
  discard: { label: 'Scarta', isOffered: hasFailed, needs: 'discardReason' },
  reroute: {
    label: 'Stampa sulla RT dell’hub',
    isOffered: ({ entry, status }, { isFiscalHub }) =>
      !isFiscalHub && status !== 'needs_check' && entry.kind === 'receipt',
    needs: 'controlReason',
  },
} satisfies Record<string, RowAction>;

export type RowActionName = keyof typeof ROW_ACTIONS;

export interface OfferedAction {
  name: RowActionName;
  label: string;
  offReason: string | null;
}

export function offeredActions(row: PaymentRow, rights: DocumentRights): OfferedAction[] {
  const actions = Object.entries(ROW_ACTIONS) as [RowActionName, RowAction][];
  return actions
    .filter(([, { isOffered }]) => isOffered(row, rights))
    .map(([name, { label, needs, isAtOnce }]) => {
      const busyReason = rights.busy && !isAtOnce ? ACTION_IN_PROGRESS_TEXT : null;
      return { name, label, offReason: rights[needs] ?? busyReason };
    });
}

import { printerText, type Standstill } from '../texts/standstill-texts';
import { isUploadableKind, type PrintLedgerEntry } from '../ledger/ledger-entry';
import type { OwedReceipt } from '../ledger/owed-receipts';

const TRIES_AGAIN = 'la cassa riprova da sola';

/** By what the printer answered last. */
const WAITING: Partial<Record<string, (printer: string) => string>> = {
  out_of_paper: (printer) => `${printer} è senza carta. Rimetti la carta: ${TRIES_AGAIN}`,
  bluetooth_disabled: () => `il Bluetooth di questa cassa è spento. Accendilo: ${TRIES_AGAIN}`,
  sent_unconfirmed: (printer) => `${printer} non ha confermato la stampa. Controlla che abbia carta: ${TRIES_AGAIN}`,
};
const noAnswer = (printer: string) => `${printer} non risponde. Controlla che sia accesa e collegata: ${TRIES_AGAIN}`;

/** Of a receipt that another till may have printed, or that waited for hours before any printer had it. */
export const ASKS_THE_CLOUD: Standstill = {
  label: 'Scontrini che aspettano Brimel',
  text: 'prima di stamparlo la cassa chiede a Brimel se è già uscito, e riprova da sola',
};
export const OLD_SHEET = 'sembra di qualche ora fa, e senza rete la cassa non lo sa di certo. Serve ancora?';
export const ELSEWHERE = 'Scontrini di un’altra sede';
export const A_PRINTER = 'Una stampante non stampa';

export const notTakenOnText = ({ reason, advice = 'Fallo uscire da un’altra' }: OwedReceipt): string =>
  `questa cassa non lo stampa: ${reason}. ${advice}`;

export const waitingText = (error: string | null, printer: string | null): string =>
  (WAITING[error ?? ''] ?? noAnswer)(printerText(printer));

/** What was wrong with a sheet is told as it is; of a fiscal document only the paper can tell. */
export const doubtText = ({ kind, error }: Pick<PrintLedgerEntry, 'kind' | 'error'>): string =>
  (!isUploadableKind(kind) && error) || 'non si sa se è uscito: guarda la stampante';

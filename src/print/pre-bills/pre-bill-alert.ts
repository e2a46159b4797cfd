import { Observed } from '../../platform/observed';
import { printerText } from '../texts/standstill-texts';

// Who pays against a delivery note gets no receipt: the pre-bill is all the paper they take along. When it doesn't come
// out, the operator hears of it, and that the money is in order all the same.

/** About pre-bills that did not print. */
export interface PreBillAlert {
  label: string;
  text: string;
  /** Part of it stays until the operator has taken note. */
  acknowledge: boolean;
}

export type SkippedPreBillCause = 'no_printer' | 'no_department' | 'not_ready';

/** The pre-bills of delivery notes that wait in the ledger, after a printer failed with one of them. */
export interface PreBillLedgerState {
  waiting: number;
  cause: 'out_of_paper' | 'bluetooth_off' | 'unconfirmed' | 'no_answer';
  /** The name of the printer that failed; null when nobody knows it. */
  printer: string | null;
}

/** Those that never got as far as the ledger. Nothing prints them any more, so they count until somebody takes note. */
type SkippedPreBills = Record<SkippedPreBillCause, number>;

const NONE_SKIPPED: SkippedPreBills = { no_printer: 0, no_department: 0, not_ready: 0 };

let inLedger: PreBillLedgerState | null = null;
let skipped = NONE_SKIPPED;
const alert = new Observed<PreBillAlert | null>(null);

export const { subscribe: subscribePreBillAlert, get: currentPreBillAlert } = alert;

export function publishLedgerPreBills(state: PreBillLedgerState | null): void {
  inLedger = state;
  publish();
}

export function noteSkippedPreBill(cause: SkippedPreBillCause): void {
  skipped = { ...skipped, [cause]: skipped[cause] + 1 };
  publish();
}

export function acknowledgeSkippedPreBills(): void {
  skipped = NONE_SKIPPED;
  publish();
}

export function resetPreBillAlerts(): void {
  inLedger = null;
  acknowledgeSkippedPreBills();
}

function publish(): void {
  const next = preBillAlert(inLedger, skipped);
  if (JSON.stringify(next) !== JSON.stringify(alert.get())) alert.set(next);
}

const oneOrMany = (count: number, one: string, many: string) => (count === 1 ? one : `${count} ${many}`);

const WHY_WAITING: Record<PreBillLedgerState['cause'], (printer: string) => string> = {
  out_of_paper: (printer) => `${printer} è senza carta. Rimetti la carta: la cassa riprova da sola.`,
  bluetooth_off: () => 'il Bluetooth di questa cassa è spento. Accendilo: la cassa riprova da sola.',
  unconfirmed: (printer) => `${printer} non ha confermato la stampa. Controlla se è uscito: la cassa riprova da sola.`,
  no_answer: (printer) => `${printer} non risponde. Controlla che sia accesa e collegata: la cassa riprova da sola.`,
};

function waitingText({ waiting, cause, printer }: PreBillLedgerState): string {
  const head =
    cause === 'unconfirmed'
      ? oneOrMany(waiting, 'Il preconto del DDT forse non è uscito', 'preconti dei DDT forse non sono usciti')
      : oneOrMany(waiting, 'Il preconto del DDT non è stato stampato', 'preconti dei DDT non sono stati stampati');
  return `${head}: ${WHY_WAITING[cause](printerText(printer))}`;
}

const WHY_SKIPPED: Record<SkippedPreBillCause, (count: number) => string> = {
  no_printer: () => 'su questa cassa il reparto «Preconto» non ha una stampante.',
  no_department: () => 'questa sede non ha il reparto «Preconto».',
  not_ready: (count) => `questa cassa non è riuscita a ${count === 1 ? 'mandarlo' : 'mandarli'} in stampa.`,
};

function skippedTexts(counts: SkippedPreBills): string[] {
  const causes = Object.keys(WHY_SKIPPED) as SkippedPreBillCause[];
  return causes
    .filter((cause) => counts[cause] > 0)
    .map((cause) => {
      const count = counts[cause];
      const head = oneOrMany(count, 'Il preconto del DDT non è uscito', 'preconti dei DDT non sono usciti');
      return `${head}: ${WHY_SKIPPED[cause](count)}`;
    });
}

export function preBillAlert(waiting: PreBillLedgerState | null, counts: SkippedPreBills): PreBillAlert | null {
  const lost = counts.no_printer + counts.no_department + counts.not_ready;
  const total = (waiting?.waiting ?? 0) + lost;
  if (total === 0) return null;
  const moneyIsInOrder =
    total === 1
      ? 'L’incasso e il DDT sono a posto: non serve rifare l’incasso.'
      : 'Gli incassi e i DDT sono a posto: non serve rifare nessun incasso.';
  const isOnlyInDoubt = lost === 0 && waiting?.cause === 'unconfirmed';
  return {
    label: isOnlyInDoubt
      ? oneOrMany(total, 'Preconto da verificare', 'preconti da verificare')
      : oneOrMany(total, 'Preconto non stampato', 'preconti non stampati'),
    text: [...(waiting ? [waitingText(waiting)] : []), ...skippedTexts(counts), moneyIsInOrder].join(' '),
    acknowledge: lost > 0,
  };
}

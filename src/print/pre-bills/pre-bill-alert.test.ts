import { beforeEach, expect, it, vi } from 'vitest';
import { copyPayloadOf } from '../../printers/copies/copy-payload';
import { openTillDb } from '../../store/db/open-till';
import type { LocalDb } from '../../store/local-db';
import { recordJob } from '../ledger/record-job';
import { readLedgerPreBills } from './ledger-pre-bills';
import {
  acknowledgeSkippedPreBills,
  currentPreBillAlert,
  noteSkippedPreBill,
  publishLedgerPreBills,
  resetPreBillAlerts,
  subscribePreBillAlert,
} from './pre-bill-alert';

let db: LocalDb;
beforeEach(() => {
  resetPreBillAlerts();
  db = openTillDb(':memory:');
});

/** A sheet that still has to come out, with what its printer answered last. */
function waits(subjectId: string, error: string | null, copy: object = { kind: 'prebill', deliveryNote: true }): void {
  const at = '2026-03-01T12:00:00.000Z';
  const sheet = { subjectId, at, locationName: '', lines: [], totalCents: 1250, serverPaymentId: null, emitter: null };
  const payload = copyPayloadOf({ ...sheet, ...copy } as never);
  const id = payload.copyKey;
  recordJob(db, {
    id,
    kind: 'courtesy_copy',
    subjectId: id,
    amountCents: 1250,
    payload: JSON.stringify(payload),
    jobAt: at,
  });
  db.run(`UPDATE print_ledger SET status = 'printing', error = ? WHERE id = ?`, [error, id]);
}

const MONEY_IS_SAFE = 'L’incasso e il DDT sono a posto: non serve rifare l’incasso.';

it('tells why the guest of a delivery note has no paper, and when it is there', () => {
  waits('1', null);
  waits('2', 'interrupted_at_shutdown');
  waits('3', 'out_of_paper', { kind: 'prebill' });
  waits('4', 'out_of_paper', { kind: 'receipt_copy' });
  expect(readLedgerPreBills(db)).toBeNull();

  waits('5', 'bluetooth_disabled');
  publishLedgerPreBills(readLedgerPreBills(db));
  expect(currentPreBillAlert()).toEqual({
    label: '3 preconti non stampati',
    text:
      '3 preconti dei DDT non sono stati stampati: il Bluetooth di questa cassa è spento. Accendilo: la cassa riprova ' +
      'da sola. Gli incassi e i DDT sono a posto: non serve rifare nessun incasso.',
    acknowledge: false,
  });

  db.run(`UPDATE print_ledger SET status = 'completed'`);
  publishLedgerPreBills(readLedgerPreBills(db));
  expect(currentPreBillAlert()).toBeNull();
});

it('keeps what the checkout couldn’t print until somebody takes note, and what still waits beyond that', () => {
  const heard = vi.fn<() => void>();
  const stop = subscribePreBillAlert(heard);
  waits('1', 'sent_unconfirmed');
  for (const _round of [1, 2]) publishLedgerPreBills(readLedgerPreBills(db));
  const doubt = {
    label: 'Preconto da verificare',
    text:
      'Il preconto del DDT forse non è uscito: la stampante non ha confermato la stampa. Controlla se è uscito: la cassa ' +
      `riprova da sola. ${MONEY_IS_SAFE}`,
    acknowledge: false,
  };
  expect(currentPreBillAlert()).toEqual(doubt);

  noteSkippedPreBill('no_printer');
  expect(currentPreBillAlert()).toMatchObject({ label: '2 preconti non stampati', acknowledge: true });
  acknowledgeSkippedPreBills();
  expect(currentPreBillAlert()).toEqual(doubt);
  resetPreBillAlerts();
  expect([currentPreBillAlert(), heard.mock.calls.length]).toEqual([null, 4]);
  stop();

  for (const cause of ['not_ready', 'not_ready', 'no_department'] as const) noteSkippedPreBill(cause);
  expect(currentPreBillAlert()!.text).toBe(
    'Il preconto del DDT non è uscito: questa sede non ha il reparto «Preconto». 2 preconti dei DDT non sono usciti: ' +
      'questa cassa non è riuscita a mandarli in stampa. Gli incassi e i DDT sono a posto: non serve rifare nessun incasso.',
  );
});

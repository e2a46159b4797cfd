/*
 * Reads the printer's day as one consistent set of numbers, or throws. The position comes first
 * (clock, closures, last document), because the last document decides how a refused daily counter
 * is to be understood. The questions go out one after another.
 */
import { elementOf, responseDataOf } from '../answer';
import type { RtCounters } from '../../readings/records';
import { directIo, GET_DATE, GET_SERIAL_NUMBER } from '../commands';
import { SHORT_BUDGET_MS, type EpsonLine } from '../epson-line';
import { closuresIn, dailyCounterIn, lastDocumentIn, rtClockOf } from './columns';
import { DAILY_COUNTERS } from './daily-counters';

/** Where the printer's day stands. Half of it would prove nothing about a document, so it is whole or fails. */
export async function readCounters(line: EpsonLine): Promise<RtCounters> {
  const { rtDateTime, closures, lastDocument } = await readPosition(line);
  // A refusal counts as 0 just when no document has been issued since the closure. With
  // lastDocument at 4 the same refusal becomes an empty text, is read as null and throws.
  const daily = async ({ data, label }: (typeof DAILY_COUNTERS)[keyof typeof DAILY_COUNTERS]) => {
    const answer = await line.askDirectIo('2050', data);
    // After a closure the printer refuses them until the first document.
    const value = answer === null && lastDocument === 0 ? 0 : dailyCounterIn(answer ?? '');
    return required(value, `${label} non letto (2050)`);
  };
  const count = await daily(DAILY_COUNTERS.count);
  const totalCents = await daily(DAILY_COUNTERS.total);
  // The counter may come with a minus sign; -3300 is handed on as 3300.
  const refundCents = Math.abs(await daily(DAILY_COUNTERS.refunds));
  const voidCents = Math.abs(await daily(DAILY_COUNTERS.voids));
  const status = responseDataOf(await line.post(directIo('1138', '01'), SHORT_BUDGET_MS)) ?? '';
  // Column 8 needs at least nine characters. Without this check a short status would read as "no
  // closure needed".
  if (status.length <= 8) throw new Error(`stato RT (1138) senza il campo NWP: «${status}»`);
  // The day under way bears the number after the last closure: 12 closures make it 13. The serial
  // number alone may be null without failing the reading.
  return {
    zNumber: closures + 1,
    lastDoc: lastDocument,
    count,
    totalCents,
    voidCents,
    refundCents,
    closures,
    needsClosure: status[8] === '1',
    rtDateTime,
    serialNumber: elementOf(await line.post(GET_SERIAL_NUMBER, SHORT_BUDGET_MS), 'serialNumber') ?? null,
  };
}

/** The printer's clock, its closures so far and the last document since. */
export async function readPosition(line: EpsonLine) {
  const rtDateTime = required(
    rtClockOf(await line.post(GET_DATE, SHORT_BUDGET_MS)),
    'data della RT non letta (getDate)',
  );
  const closures = required(closuresIn(await line.askDirectIo('2052', '')), 'numero delle chiusure non letto (2052)');
  // The answer names the next document, so 0005 in its columns gives 4, and 0001 gives 0.
  const lastDocument = required(
    lastDocumentIn(await line.askDirectIo('1070', '01')),
    "numero dell'ultimo documento non letto (1070)",
  );
  return { rtDateTime, closures, lastDocument };
}

function required<Value>(value: Value | null, missing: string): Value {
  // Just null is missing; a counter at 0 passes.
  if (value === null) throw new Error(missing);
  return value;
}

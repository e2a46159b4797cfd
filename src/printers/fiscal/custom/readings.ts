/*
 * Asks a printer for its fiscal data or its settings, one command after the other, and turns the
 * text replies into RtInfo and RtSettings records. Both exported functions build an Ask on the
 * given line, pass each reply to a parser, and hand the parsed value to `read` under the name of
 * its field. A refused reply never gets to the parsers, so it costs its own fields and not the
 * whole record.
 */
import { log } from '../../../platform/log';
import type { DriverTime } from '../driver-time';
import { isAccepted } from '../epson/answer';
import type { RtInfo, RtSettings } from '../readings/records';
import { dailyTotalsOf, numberOf, textOf } from './answer';
import {
  GET_CLOCK,
  GET_DAILY_TOTALS,
  GET_HEADER_LINE_COUNT,
  GET_INFO,
  getHeaderLine,
  getVatRate,
  QUERY_STATUS,
} from './commands';
import { READ_BUDGET_MS, type CustomLine } from './custom-line';
import { headerLineCountOf, headerLineOf } from './header-line';
import { askInTurn, noteUnreadable, type Ask } from './in-turn';
import { VAT_SLOTS } from './settings-rules';
import { parseVatSlot } from './vat-slot';

/**
 * The name of the reading only labels the warning, so that the log tells which of the two was
 * running when a command failed.
 */
function askLine(line: CustomLine, reading: 'readInfo' | 'readSettings'): Ask {
  const send: Ask = async (command) => {
    const reply = await line.post(command, READ_BUDGET_MS);
    return isAccepted(reply) ? reply : '';
  };
  return askInTurn(send, (_command, message) => log.warn(`[custom] ${reading}: comando fallito`, message));
}

export async function readInfo(line: CustomLine, { now }: DriverTime): Promise<RtInfo> {
  const ask = askLine(line, 'readInfo');
  const info = await ask(GET_INFO);
  const status = await ask(QUERY_STATUS);
  const clock = await ask(GET_CLOCK);
  const totals = dailyTotalsOf(await ask(GET_DAILY_TOTALS));
  const { unreadable, read } = noteUnreadable();
  // The certificate date can be null in two ways: NO_DATE is a valid answer and skips `read`,
  // while a date that can't be parsed goes through it. The plain nulls further down are fields for
  // which no command is sent.
  return {
    serialNumber: read('serialNumber', textOf(info, 'serialNumber')),
    lastZNumber: read('lastZNumber', numberOf(info, 'zSetNumber')),
    certificateExpiry: textOf(info, 'certValidTo') === NO_DATE ? null : read('certificateExpiry', expiryOf(info)),
    firmware: read('firmware', textOf(status, 'cpuRel')),
    rtDateTime: read('rtDateTime', rtDateTimeOf(clock)),
    dayOpen: read('dayOpen', totals?.dayOpen),
    dailyDocumentCount: read('dailyDocumentCount', totals?.count),
    dailyTotalCents: read('dailyTotalCents', totals?.totalCents),
    lastZDate: null,
    lastDocumentNumber: null,
    dailyRefundCents: null,
    dailyVoidCents: null,
    grandTotalCents: null,
    pendingAdeFiles: null,
    rejectedAdeFiles: null,
    periodicCheckDue: null,
    departments: null,
    ereceipt: null,
    unreadable,
    readAt: now().toISOString(),
  };
}

export async function readSettings(line: CustomLine, { now }: DriverTime): Promise<RtSettings> {
  const ask = askLine(line, 'readSettings');
  const { unreadable, read } = noteUnreadable();
  // The fields are evaluated from top to bottom, so the commands go out in this order and `readAt`
  // is taken after the last reply.
  return {
    dayOpen: read('dayOpen', dailyTotalsOf(await ask(GET_DAILY_TOTALS))?.dayOpen),
    rtDateTime: read('rtDateTime', rtDateTimeOf(await ask(GET_CLOCK))),
    headerLines: read('headerLines', await readHeader(ask)),
    vatRates: read('vatRates', await readVatRates(ask)),
    departments: null,
    switches: {},
    unreadable,
    readAt: now().toISOString(),
  };
}

/** What a printer without a certificate date writes. */
const NO_DATE = '--/--/----';

/**
 * 31/12/2027 becomes 2027-12-31. Text of another shape leaves `year` undefined and gives null.
 */
function expiryOf(info: string): string | null {
  const [, day, month, year] = /^(\d{2})\/(\d{2})\/(\d{4})$/.exec(textOf(info, 'certValidTo') ?? '') ?? [];
  return year === undefined ? null : `${year}-${month}-${day}`;
}

/**
 * Twelve digits in pairs, day first: 050326203015 becomes 2026-03-05T20:30:15. The century is
 * fixed and no time zone is added.
 */
function rtDateTimeOf(reply: string): string | null {
  const digits = textOf(reply, 'responseBuf') ?? '';
  if (!/^\d{12}$/.test(digits)) return null;
  // The test above guarantees exactly six pairs, so the match can't be null.
  const [day, month, year, hour, minute, second] = digits.match(/../g)!;
  return `20${year}-${month}-${day}T${hour}:${minute}:${second}`;
}

/**
 * One unreadable row makes the whole header null, so a partial header can't pass for the complete
 * one.
 */
async function readHeader(ask: Ask): Promise<string[] | null> {
  const count = headerLineCountOf(await ask(GET_HEADER_LINE_COUNT));
  if (count === null) return null;
  const lines: string[] = [];
  for (let row = 1; row <= count; row++) {
    const line = headerLineOf(await ask(getHeaderLine(row)), row);
    if (line === null) return null;
    lines.push(line);
  }
  // Only the empty rows at the end are dropped; those between two written rows stay. If all are
  // empty, findLastIndex gives -1 and the result is an empty list, not null.
  return lines.slice(0, lines.findLastIndex((line) => line !== '') + 1);
}

/**
 * The reply must name the slot that was asked for. A record that doesn't parse has no index and
 * fails the same check, and either case makes the whole list null.
 */
async function readVatRates(ask: Ask): Promise<RtSettings['vatRates']> {
  const rates: NonNullable<RtSettings['vatRates']> = [];
  for (let index = 1; index <= VAT_SLOTS; index++) {
    const slot = parseVatSlot(textOf(await ask(getVatRate(index)), 'responseBuf') ?? '');
    if (slot?.index !== index) return null;
    rates.push({ index, vatBasisPoints: slot.vatBasisPoints });
  }
  return rates;
}

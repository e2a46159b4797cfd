/*
 * Collects what the printer tells about itself, field by field, and leaves null where something
 * can't be read instead of failing. The questions go through a probe that falls silent once the
 * printer is unreachable, so the remaining fields then fill up with null quickly. Names of fields
 * that came back empty gather in one list that is returned with the rest. The order matters in one
 * place: whether the day is open must be known before the daily counters are read.
 */
import type { VatMapping } from '../../documents/vat-mapping';
import { fiscalDateOf } from '../../documents/fiscal-date';
import { twoDigits } from '../../readings/config-values';
import type { RtInfo } from '../../readings/records';
import { dayOpenIn, elementOf } from '../answer';
import { GET_DATE, GET_SERIAL_NUMBER, QUERY_PRINTER_STATUS, QUERY_RT_STATUS } from '../commands';
import type { EpsonLine } from '../epson-line';
import { closuresIn, dailyCounterIn, grandTotalIn, lastDocumentIn, numberAt, rtClockOf } from './columns';
import { DAILY_COUNTERS } from './daily-counters';
import { createProbe, type Probe } from './probe';

export async function readInfo(line: EpsonLine, now: () => Date): Promise<RtInfo> {
  const probe = createProbe(line, '[epson] readInfo: comando fallito');
  const unreadable: string[] = [];
  // Null and undefined both end up as null with the name noted; 0 and false are real values and
  // pass.
  const field = <Value>(name: keyof RtInfo, value: Value | null | undefined): Value | null => {
    if (value == null) unreadable.push(name);
    return value ?? null;
  };

  const { answer: printerStatus } = await probe.ask(QUERY_PRINTER_STATUS);
  const firmware = field('firmware', elementOf(printerStatus, 'cpuRel'));

  const { answer: rtStatus } = await probe.ask(QUERY_RT_STATUS);
  const filesIn = (name: string) => /^\d+$/.exec(elementOf(rtStatus, name) ?? '')?.[0];
  const dayOpen = field('dayOpen', dayOpenIn(rtStatus));
  const pendingAdeFiles = numberOr(field('pendingAdeFiles', filesIn('rtFileToSend')));
  const rejectedAdeFiles = numberOr(field('rejectedAdeFiles', filesIn('rtFileRejected')));
  // A match and its parts: 20270131 becomes 2027-01-31. Eight zeros match too, so they give null
  // without the field being listed as unreadable.
  const expiry = field('certificateExpiry', /^(\d{4})(\d{2})(\d{2})$/.exec(elementOf(rtStatus, 'rtExpiryCD') ?? ''));
  const certificateExpiry = expiry && expiry[0] !== '00000000' ? expiry.slice(1).join('-') : null;

  const rtDateTime = field('rtDateTime', rtClockOf((await probe.ask(GET_DATE)).answer));
  const serialNumber = field('serialNumber', elementOf((await probe.ask(GET_SERIAL_NUMBER)).answer, 'serialNumber'));
  const lastDocumentNumber = field('lastDocumentNumber', lastDocumentIn((await probe.directIo('1070', '01')).data));

  const daily = async (name: keyof RtInfo, counter: keyof typeof DAILY_COUNTERS) => {
    const { kind, data } = await probe.directIo('2050', DAILY_COUNTERS[counter].data);
    // Refused on a closed day means that nothing has been counted, hence 0. If the day is open or
    // unknown, or the printer is silent, the empty text gives null and the field is listed.
    return field(name, kind === 'refused' && dayOpen === false ? 0 : dailyCounterIn(data));
  };
  const dailyDocumentCount = await daily('dailyDocumentCount', 'count');
  const dailyTotalCents = await daily('dailyTotalCents', 'total');
  const dailyRefundCents = await daily('dailyRefundCents', 'refunds');
  const dailyVoidCents = await daily('dailyVoidCents', 'voids');

  // One answer serves two fields: the grand total in columns 0 to 13, the closures in 14 to 17.
  const { data: totals } = await probe.directIo('2052', '');
  const grandTotalCents = field('grandTotalCents', grandTotalIn(totals));
  const lastZNumber = field('lastZNumber', closuresIn(totals));
  const ereceipt = field('ereceipt', await readEreceipts(probe, now()));
  const departments = field('departments', await readDepartmentRates(probe, line.config.vatMapping));
  return {
    readAt: now().toISOString(),
    serialNumber,
    firmware,
    rtDateTime,
    dayOpen,
    lastZNumber,
    lastZDate: null,
    lastDocumentNumber,
    dailyTotalCents,
    dailyRefundCents,
    dailyVoidCents,
    dailyDocumentCount,
    grandTotalCents,
    pendingAdeFiles,
    rejectedAdeFiles,
    certificateExpiry,
    periodicCheckDue: null,
    departments,
    ereceipt,
    unreadable,
  };
}

/**
 * Keeps "not read" apart from 0 files.
 */
const numberOr = (digits: string | null) => (digits === null ? null : Number(digits));

async function readEreceipts(probe: Probe, today: Date): Promise<RtInfo['ereceipt']> {
  // Takes out the two digits before the last two: 05032026 becomes 050326.
  const date = fiscalDateOf(today).replace(/\d\d(?=\d\d$)/, '');
  const { data } = await probe.directIo('1131', `01000000000000${date}00`);
  const mode = numberAt(data, 34, 36);
  // Without a mode the whole block is null. With one, either count may still be null by itself,
  // and that isn't noted in the unreadable list.
  return mode === null
    ? null
    : { enabled: mode !== 0, pending: numberAt(data, 22, 26), rejected: numberAt(data, 30, 34) };
}

/** Group 0 and those from 10 on stand for the reasons why something is sold without VAT. */
const isZeroRated = (vatGroup: number) => vatGroup === 0 || (vatGroup >= 10 && vatGroup <= 18);

async function readDepartmentRates(probe: Probe, vatMapping: VatMapping): Promise<RtInfo['departments']> {
  const groups = new Map<number, number>();
  // Departments that appear more than once in the mapping are asked about once, in ascending
  // order, and the result keeps that order.
  for (const department of [...new Set(vatMapping.values())].toSorted((a, b) => a - b)) {
    const group = numberAt((await probe.directIo('4202', twoDigits(department))).data, 50, 52);
    // One unreadable department or rate gives up the whole list, so no partial one is returned.
    if (group === null) return null;
    groups.set(department, group);
  }
  const rates = new Map<number, number>();
  for (const group of new Set(groups.values())) {
    // Groups shared by several departments cost one question, zero-rated ones none. The rate is in
    // hundredths of a percent: 1000 is 10%.
    const rate = isZeroRated(group) ? 0 : numberAt((await probe.directIo('4205', twoDigits(group))).data, 2, 6);
    if (rate === null) return null;
    rates.set(group, rate);
  }
  // The lookup can't miss: a group without a rate has already ended the function above.
  return Array.from(groups, ([department, group]) => ({ department, vatBasisPoints: rates.get(group)! }));
}

import { log } from '../../../platform/log';
import { askInTurn, noteUnreadable, type Ask } from '../custom/in-turn';
import { parseVatSlot } from '../custom/vat-slot';
import type { DriverTime } from '../driver-time';
import type { RtInfo, RtSettings } from '../readings/records';
import type { CommandLine } from './command-line';
import { READ_TIMEOUT_MS } from './find-printer';
import { readVatSlot } from './setting-commands';
import {
  ASK,
  clockIn,
  dailyTotalsIn,
  dayOpenIn,
  grandTotalIn,
  lastZIn,
  serviceDueIn,
  textIn,
  transmissionIn,
  vatSlotCountIn,
} from './status-answers';

const askLine = (line: CommandLine): Ask =>
  askInTurn(
    (command) => line.send(command, { timeoutMs: READ_TIMEOUT_MS }),
    (command, message) => log.warn(`[custom-serial] ${command.slice(0, 4)} non letto`, message),
  );

export async function readInfo(line: CommandLine, { now }: DriverTime): Promise<RtInfo> {
  const ask = askLine(line);
  const { unreadable, read } = noteUnreadable();
  const serialNumber = read('serialNumber', textIn(await ask(ASK.serialNumber)));
  const firmware = read('firmware', textIn(await ask(ASK.model)));
  const rtDateTime = read('rtDateTime', clockIn(await ask(ASK.clock)));
  const totals = dailyTotalsIn(await ask(ASK.dailyTotals));
  const hasDocuments = totals !== null && totals.receipts + totals.invoices > 0;
  const dayOpen = dayOpenIn(await ask(ASK.dailyCounters)) ?? (hasDocuments || null);
  return {
    serialNumber,
    firmware,
    rtDateTime,
    dayOpen: read('dayOpen', dayOpen),
    dailyDocumentCount: read('dailyDocumentCount', totals?.receipts),
    dailyTotalCents: read('dailyTotalCents', totals?.receiptsCents),
    lastZNumber: read('lastZNumber', lastZIn(await ask(ASK.lastZ))),
    grandTotalCents: read('grandTotalCents', grandTotalIn(await ask(ASK.grandTotal))),
    ...(await readTransmission(ask, read)),
    periodicCheckDue: read('periodicCheckDue', serviceDueIn(await ask(ASK.serviceDue)))?.date ?? null,
    lastZDate: null,
    lastDocumentNumber: null,
    dailyRefundCents: null,
    dailyVoidCents: null,
    certificateExpiry: null,
    departments: null,
    ereceipt: null,
    unreadable,
    readAt: now().toISOString(),
  };
}

async function readTransmission(ask: Ask, read: ReturnType<typeof noteUnreadable>['read']) {
  const files = transmissionIn(await ask(ASK.transmission));
  return {
    pendingAdeFiles: read('pendingAdeFiles', files?.waiting),
    rejectedAdeFiles: read('rejectedAdeFiles', files?.failed),
  };
}

export async function readSettings(line: CommandLine, { now }: DriverTime): Promise<RtSettings> {
  const ask = askLine(line);
  const { unreadable, read } = noteUnreadable();
  return {
    dayOpen: read('dayOpen', dayOpenIn(await ask(ASK.dailyCounters))),
    rtDateTime: read('rtDateTime', clockIn(await ask(ASK.clock))),
    vatRates: read('vatRates', await readVatRates(ask)),
    headerLines: null,
    departments: null,
    switches: {},
    unreadable,
    readAt: now().toISOString(),
  };
}

async function readVatRates(ask: Ask): Promise<RtSettings['vatRates']> {
  const count = vatSlotCountIn(await ask(ASK.vatSlotCount));
  if (count === null) return null;
  const rates: NonNullable<RtSettings['vatRates']> = [];
  for (let index = 1; index <= count; index++) {
    const slot = parseVatSlot((await ask(readVatSlot(index))).slice(4));
    if (slot?.index !== index) return null;
    rates.push({ index, vatBasisPoints: slot.vatBasisPoints });
  }
  return rates;
}

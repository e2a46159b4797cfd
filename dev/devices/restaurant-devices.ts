import type { CardTerminalRecord, FiscalPrinterRecord, PrinterRecord } from '../cloud/devices/records';
import { startCardTerminal, type CardTerminal } from './card-terminal/card-terminal';
import { startGuestPage } from './card-terminal/guest-page';
import { startCustomPrinter, type CustomPrinter } from './custom-printer/network-printer';
import { startDitronPrinter, type DitronPrinter } from './ditron-printer/ditron-printer';
import { startFiscalPrinter, type FiscalPrinter } from './fiscal-printer/fiscal-printer';
import { startTicketPrinter, type TicketPrinter } from './ticket-printer/ticket-printer';

interface KnownDevices {
  printers?: readonly PrinterRecord[];
  fiscalPrinters?: readonly FiscalPrinterRecord[];
  cardTerminals?: readonly CardTerminalRecord[];
}

interface DeviceOptions {
  now?: () => number;
  /** Sees everything that is printed, drawn for a terminal. */
  show?: (printer: string, paper: string[]) => void;
}

/** Fiscal printers that don't speak Epson's language. */
const OTHER_MAKES = new Map<string, typeof startCustomPrinter | typeof startDitronPrinter>([
  ['custom', startCustomPrinter],
  ['ditron', startDitronPrinter],
]);

/** The address of this machine. A device that the cloud knows elsewhere isn't there, and a till finds out. */
const HERE = '127.0.0.1';

/**
 * The devices that a business has in its cloud, running. Each listens on the port that its record names, or on a free
 * one when another world has that: the business comes back with the ports as they are.
 */
export async function startRestaurantDevices<Business extends KnownDevices>(
  business: Business,
  { now, show }: DeviceOptions = {},
) {
  const ticketPrinters = new Map<string, TicketPrinter>();
  const fiscalPrinters = new Map<string, FiscalPrinter>();
  const otherFiscalPrinters = new Map<string, CustomPrinter | DitronPrinter>();
  const cardTerminals = new Map<string, CardTerminal>();
  const guestPage = await startGuestPage();

  const printerRecords = business.printers?.map(async (record) => {
    if (record.address !== HERE) return record;
    const { id, name, lineWidth } = record;
    const printer = await startTicketPrinter({
      port: record.port,
      lineWidth: lineWidth ?? undefined,
      show: (paper) => show?.(name, paper),
    });
    ticketPrinters.set(id, printer);
    return { ...record, port: printer.port };
  });
  const fiscalRecords = business.fiscalPrinters?.map(async (record, index) => {
    if (record.ip !== HERE) return record;
    const options = { port: record.port, now, show: (paper: string[]) => show?.(record.name, paper) };
    const startOther = OTHER_MAKES.get(record.vendor?.trim().toLowerCase() ?? '');
    if (startOther) {
      const other = await startOther(options);
      otherFiscalPrinters.set(record.id, other);
      return { ...record, port: other.port };
    }
    const printer = await startFiscalPrinter({ ...options, serialNumber: `99MEY0${String(10_001 + index)}` });
    fiscalPrinters.set(record.id, printer);
    return { ...record, port: printer.port };
  });
  const cardRecords = business.cardTerminals?.map(async (record) => {
    if (record.ip !== HERE) return record;
    const { id, port, name, tid } = record;
    const terminal = await startCardTerminal({ port, name, tid: tid ?? undefined, now });
    cardTerminals.set(id, terminal);
    guestPage.add(terminal.desk);
    return { ...record, port: terminal.port };
  });

  return {
    business: {
      ...business,
      printers: await Promise.all(printerRecords ?? []),
      fiscalPrinters: await Promise.all(fiscalRecords ?? []),
      cardTerminals: await Promise.all(cardRecords ?? []),
    },
    /** By the ids that the cloud has for them. */
    ticketPrinters,
    fiscalPrinters,
    otherFiscalPrinters,
    cardTerminals,
    /** Where somebody plays the guests at the card terminals. */
    guestPage,
    async stop(): Promise<void> {
      const printers = [ticketPrinters, fiscalPrinters, otherFiscalPrinters].flatMap((made) => [...made.values()]);
      await Promise.all([...printers, ...cardTerminals.values(), guestPage].map((device) => device.stop()));
    },
  };
}

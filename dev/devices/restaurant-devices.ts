import type { FiscalPrinterRecord, PrinterRecord } from '../cloud/devices/records';
import { startFiscalPrinter } from './fiscal-printer/fiscal-printer';
import type { FiscalPrinter } from './fiscal-printer/fiscal-printer';
import { startTicketPrinter } from './ticket-printer/ticket-printer';
import type { TicketPrinter } from './ticket-printer/ticket-printer';

interface KnownPrinters {
  printers?: readonly PrinterRecord[];
  fiscalPrinters?: readonly FiscalPrinterRecord[];
}

interface DeviceOptions {
  now?: () => number;
  /** Sees everything that is printed, drawn for a terminal. */
  show?: (printer: string, paper: string[]) => void;
}

/** The address of this machine. A printer that the cloud knows elsewhere isn't there, and a till finds out. */
const HERE = '127.0.0.1';

/**
 * The printers that a business has in its cloud, running. Each listens on the port that its record names, or on a free
 * one when another world has that: the business comes back with the ports as they are.
 */
export async function startRestaurantDevices<Business extends KnownPrinters>(
  business: Business,
  { now, show }: DeviceOptions = {},
) {
  const ticketPrinters = new Map<string, TicketPrinter>();
  const fiscalPrinters = new Map<string, FiscalPrinter>();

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
    const printer = await startFiscalPrinter({
      port: record.port,
      serialNumber: `99MEY0${String(10_001 + index)}`,
      now,
      show: (paper) => show?.(record.name, paper),
    });
    fiscalPrinters.set(record.id, printer);
    return { ...record, port: printer.port };
  });

  return {
    business: {
      ...business,
      printers: await Promise.all(printerRecords ?? []),
      fiscalPrinters: await Promise.all(fiscalRecords ?? []),
    },
    /** By the ids that the cloud has for them. */
    ticketPrinters,
    fiscalPrinters,
    async stop(): Promise<void> {
      await Promise.all([...ticketPrinters.values(), ...fiscalPrinters.values()].map((printer) => printer.stop()));
    },
  };
}

export type RestaurantDevices = Awaited<ReturnType<typeof startRestaurantDevices>>;

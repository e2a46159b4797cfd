import type { SerialLink } from '../../../src/printers/transports/serial-link';
import { createSerialLink } from '../../../src/printers/transports/create-serial-link';
import type { FiscalVendor } from '../../../src/printers/fiscal/printer-config';
import type { FiscalPrinterRecord } from '../../cloud/devices/records';
import { startCustomPrinter } from '../../devices/custom-printer/network-printer';
import { startSerialPrinter } from '../../devices/custom-printer/serial-printer';
import { createSerialPort } from '../../devices/custom-printer/serial-port';
import { startDitronPrinter } from '../../devices/ditron-printer/ditron-printer';
import { ereceiptAt } from '../../devices/fiscal-printer/ereceipt-page';
import type { FiscalMemory } from '../../devices/fiscal-printer/fiscal-memory';
import { startFiscalPrinter } from '../../devices/fiscal-printer/fiscal-printer';

/** A fiscal printer of any make, as somebody who stands before it sees it. */
export interface Machine {
  /** As the back office has it. */
  record: Partial<FiscalPrinterRecord>;
  memory: FiscalMemory;
  /** The next document comes out, and the till never hears of it. */
  loseNextAnswer(): void;
  setPaper(isThere: boolean): void;
  documentAt: (url: string) => ReturnType<typeof ereceiptAt>;
  serialLink?: () => SerialLink;
  stop(): Promise<void>;
}

interface Options {
  now: () => number;
  serialNumber?: string;
}

const NO_PAPER = (1 << 16) | (1 << 17);
const nothingThere = () => null;
const paperOf = (isThere: boolean) => (isThere ? 'ok' : 'out');

export const MACHINES = {
  async epson(options: Options): Promise<Machine> {
    const printer = await startFiscalPrinter(options);
    const { port, memory, state, next, stop } = printer;
    return {
      record: { vendor: 'Epson', port, ereceiptEnabled: true },
      memory,
      loseNextAnswer: () => next({ kind: 'cut' }),
      setPaper: (isThere) => void (state.paper = paperOf(isThere)),
      documentAt: (url) => ereceiptAt([printer], url),
      stop,
    };
  },
  async custom(options: Options): Promise<Machine> {
    const { port, memory, state, next, stop } = await startCustomPrinter(options);
    return {
      record: { vendor: 'Custom', port, ereceiptEnabled: true },
      memory,
      loseNextAnswer: () => next({ kind: 'cut' }),
      setPaper: (isThere) => void (state.paper = paperOf(isThere)),
      documentAt: nothingThere,
      stop,
    };
  },
  async fusion(options: Options): Promise<Machine> {
    const { port, memory, state, next, stop } = await startSerialPrinter(options);
    return {
      record: { vendor: 'Custom', connectionType: 'internal', ip: null, port: null, terminalId: 'porto-cassa-1' },
      memory,
      loseNextAnswer: () => next({ at: '3011', kind: 'mute' }),
      setPaper: (isThere) => void (state.paper = paperOf(isThere)),
      documentAt: nothingThere,
      serialLink: () => createSerialLink(createSerialPort({ ports: { '/dev/ttyHSL1': port } }).port),
      stop,
    };
  },
  async ditron(options: Options): Promise<Machine> {
    const { port, memory, state, next, stop } = await startDitronPrinter(options);
    return {
      record: { vendor: 'Ditron', port, ereceiptEnabled: true },
      memory,
      loseNextAnswer: () => next({ kind: 'cut' }),
      setPaper: (isThere) => void (state.flags = isThere ? 0 : NO_PAPER),
      documentAt: nothingThere,
      stop,
    };
  },
} satisfies Record<FiscalVendor | 'fusion', (options: Options) => Promise<Machine>>;

export type Make = keyof typeof MACHINES;

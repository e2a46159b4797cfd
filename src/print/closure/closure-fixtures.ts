import type { ServerRtDocument } from '../../api/operations/payments/receipts';
import { instantToWallClock } from '../../domain/time/wall-clock';
import type { FiscalResult } from '../../printers/fiscal/documents/fiscal-result';
import type { FiscalAdapter } from '../../printers/fiscal/fiscal-adapter';
import type { FiscalPrinterConfig } from '../../printers/fiscal/printer-config';
import type { RtInfo } from '../../printers/fiscal/readings/records';
import { RtUnreachableError } from '../../printers/fiscal/rt-unreachable-error';

interface PaperDocument extends ServerRtDocument {
  at: string;
}

/** A fiscal printer that is nothing but its memory. */
export function createPaperRt(serialNumber = '99MEY012345') {
  const documents: PaperDocument[] = [];
  const rt = {
    documents,
    closures: 11,
    needsClosure: false,
    isOff: false,
    /** How far the clock of the printer is behind the till's. */
    behindMs: 0,
    /** The next document or Z is made, and nobody hears of it. "unprinted": it isn't even made. */
    loses: null as 'answer' | 'unprinted' | null,
    // The open day has the number after the last closure: with 11 closures it is day 12. A Z
    // raises the count, which empties this list while the older documents stay in memory.
    today: () => documents.filter(({ zNumber }) => zNumber === rt.closures + 1),
    /** Somebody presses the keys of the printer itself, or another till prints. */
    sellElsewhere: (totalCents: number) => void record({ totalCents }),
    voidElsewhere: (totalCents: number) => void record({ totalCents, kind: 'void' }),
    adapter,
    documentAt: (url: string) => documents.find(({ zNumber, number }) => url === `rt:${zNumber}-${number}`) ?? null,
  };

  const now = () => new Date().toISOString();
  const clock = () => {
    // Only this clock lags by `behindMs`; the times on documents and answers come from the
    // undelayed one. Seconds are cut from the instant itself, as Rome's offset doesn't change
    // them.
    const instant = new Date(Date.now() - rt.behindMs).toISOString();
    return `${instantToWallClock(instant, 'Europe/Rome')}:${instant.slice(17, 19)}`;
  };
  const sum = (kind: PaperDocument['kind']) =>
    rt.today().reduce((total, one) => total + (one.kind === kind ? one.totalCents : 0), 0);

  // Numbers restart at 1 after each Z, and sales and voids share one sequence. `facts` comes last,
  // so it overrides any default.
  function record(facts: Partial<PaperDocument>): PaperDocument {
    const document: PaperDocument = {
      zNumber: rt.closures + 1,
      number: rt.today().length + 1,
      kind: 'sale',
      voidOf: null,
      items: [],
      totalCents: 0,
      method: 'card',
      issuedAt: now(),
      at: now(),
      ...facts,
    };
    documents.push(document);
    return document;
  }

  async function make<Made>(work: () => Made): Promise<Made> {
    const { loses } = rt;
    // Cleared before the work, so that one loss hits one call and a retry gets through.
    rt.loses = null;
    const made = loses === 'unprinted' ? null : work();
    // With "answer" the work is already done by now, so the counters have moved although the
    // caller sees a failure.
    if (loses) throw new RtUnreachableError('nessuna risposta');
    return made!;
  }

  const answer = ({ number, zNumber, totalCents }: PaperDocument): FiscalResult => ({
    success: true,
    at: now(),
    fiscalNumber: String(number),
    zRepNumber: String(zNumber),
    fiscalDate: '05032026',
    printerSerialNumber: serialNumber,
    amountCents: totalCents,
  });

  function adapter(): FiscalAdapter {
    const driver: Partial<FiscalAdapter> = {
      async connect() {
        if (rt.isOff) throw new Error('spenta');
      },
      disconnect: async () => {},
      queryHealth: async () => (rt.needsClosure ? 'needs_z_closure' : 'ok'),
      async printReceipt({ items, payment }) {
        // Refused before `make`, so a loss that was set stays for the next call.
        if (rt.needsClosure) return { success: false, error: 'serve la Z', at: now() };
        const sold = items.map(({ description, quantity, unitPriceCents }) => ({
          description,
          quantity,
          amountCents: quantity * unitPriceCents,
        }));
        // The total is what was paid, not the sum of the items.
        return make(() => answer(record({ items: sold, totalCents: payment.amountCents })));
      },
      printVoid: ({ fiscalNumber }) =>
        make(() => {
          // Finds documents of the open day only; a number from before the last Z makes the call
          // reject.
          const { totalCents } = rt.today().find(({ number }) => number === Number(fiscalNumber))!;
          return { ...answer(record({ kind: 'void', totalCents })), amountCents: undefined };
        }),
      printZReport: () =>
        make(() => {
          rt.closures++;
          rt.needsClosure = false;
          return { success: true, at: now(), zRepNumber: String(rt.closures) };
        }),
      configure: async () => ({ ok: true }),
      // A sale of 1000 and its void give `count` 2, `totalCents` 1000 and `voidCents` 1000: a void
      // doesn't lower the sales.
      readCounters: async () => ({
        zNumber: rt.closures + 1,
        lastDoc: rt.today().length,
        count: rt.today().length,
        totalCents: sum('sale'),
        voidCents: sum('void'),
        refundCents: 0,
        closures: rt.closures,
        needsClosure: rt.needsClosure,
        rtDateTime: clock(),
        serialNumber,
      }),
      readInfo: async () => ({ serialNumber }) as RtInfo,
      readDocumentLink: async (zNumber, number) => ({ kind: 'link', url: `rt:${zNumber}-${number}` }),
    };
    return driver as FiscalAdapter;
  }
  return rt;
}

export type PaperRt = ReturnType<typeof createPaperRt>;

/** Talks to whichever printer stands at the address. */
export function adapterOf(printerOf: (config: FiscalPrinterConfig) => PaperRt): FiscalAdapter {
  const driver: Partial<FiscalAdapter> = {
    connect(config) {
      // Overwrites this `connect` too, so the call below reaches the printer's own, and the
      // adapter stays with that printer from then on.
      Object.assign(driver, printerOf(config).adapter());
      return driver.connect!(config);
    },
    disconnect: async () => {},
  };
  return driver as FiscalAdapter;
}

/*
 * Works out on which shared printers, those tied to no terminal, documents may be printed; the
 * gate asks for this set in `mayOpen`. Each call gathers the printers' readings and the queue's
 * load, lets `pickHead` choose the head printer and has `allowedRts` derive the set from it. The
 * head is kept in the settings, so a restart begins with the one last saved.
 */
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { readSetting, writeSetting } from '../../store/settings/settings';
import { allowedRts, OPEN_NEXT_AFTER_MS, pickHead, type SharedPrinter } from '../fiscal/opening/printers-to-open';
import type { ClosureWorks } from './closure-works';

/** Which of the shared printers the day is printed on. Asked for with every document. */
export function createOpenedPrinters({ deps, record, readings }: ClosureWorks): () => ReadonlySet<string> {
  const { db, locationId } = deps;
  const key = `rtHead:${locationId}`;
  let head = readSetting(db, key);
  let last: { inputs: string; opened: ReadonlySet<string> } | null = null;

  const sharedPrinters = (): SharedPrinter[] =>
    deps
      .printers()
      .filter(({ terminalId }) => terminalId === null)
      .map(({ id, priority }) => {
        const reading = readings.of(id);
        return {
          id,
          priority,
          closures: reading?.closures ?? null,
          openToday: readings.countOf(id) > 0,
          needsClosure: reading?.needsClosure ?? false,
          usable: deps.usable(id) && !record.state.owedZ.includes(id),
        };
      });

  /** Counted one by one only when so many could open another printer. */
  function waitingFor(rts: readonly SharedPrinter[], avgPrintMs: number): number {
    const { pending } = deps.queue();
    const usable = rts.filter((rt) => rt.usable);
    const atWork = usable.filter(({ openToday }) => openToday).length || Math.min(usable.length, 1);
    // Spreads all pending documents over the usable printers open today, or over one if none is:
    // 12 pending at 5000 ms each on 2 printers make 30,000 ms. Up to `OPEN_NEXT_AFTER_MS` the
    // plain total will do. With no usable printer `atWork` is 0, and the first test keeps it from
    // being a divisor.
    const isShort = atWork > 0 && (pending * avgPrintMs) / atWork <= OPEN_NEXT_AFTER_MS;
    return isShort ? pending : deps.waiting(new Set(rts.map(({ id }) => id)));
  }

  function choose(rts: readonly SharedPrinter[]): void {
    const chosen = pickHead(rts, head);
    if (chosen === null || chosen === head) return;
    log.info('chiusura automatica: RT di testa', head, '→', chosen);
    head = chosen;
    try {
      writeSetting(db, key, chosen);
    } catch (error) {
      log.warn('chiusura automatica: RT di testa non salvata', messageOf(error));
    }
  }

  return () => {
    const rts = sharedPrinters();
    const avgPrintMs = deps.avgPrintMs();
    const waiting = waitingFor(rts, avgPrintMs);
    const inputs = JSON.stringify([head, waiting, avgPrintMs, rts]);
    if (last?.inputs === inputs) return last.opened;
    choose(rts);
    // `choose` may have changed the head, so the inputs are written down anew; with the earlier
    // string the next call would reckon everything again.
    last = {
      inputs: JSON.stringify([head, waiting, avgPrintMs, rts]),
      opened: allowedRts({ rts, head, waiting, avgPrintMs }),
    };
    return last.opened;
  };
}

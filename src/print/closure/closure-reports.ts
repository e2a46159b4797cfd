/*
 * Builds the rows that tell how a check or closure went, and sends them unless the same rows went
 * out shortly before. The memory of the last sending is lost on restart, and a failed sending is
 * logged rather than thrown, so the closure goes on.
 */
import type { RtReconciliationInputRow } from '../../api/operations/payments/receipts';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { isWithin } from '../fiscal/is-within';
import { NO_AMOUNTS } from '../reconciliation/judge-printer';
import type { RtClosureDeps } from './closure-deps';
import type { ClosureRecord } from './closure-state';
import type { NotedReadings } from './noted-readings';

const REPEAT_MS = 900_000;

type Rows = readonly RtReconciliationInputRow[];

export type ClosureReports = ReturnType<typeof createClosureReports>;

/** What the back office hears of the fiscal day. */
export function createClosureReports(
  { now, heldCount, report }: Pick<RtClosureDeps, 'now' | 'heldCount' | 'report'>,
  readings: NotedReadings,
  record: ClosureRecord,
) {
  let last: { key: string; at: number } | null = null;

  return {
    /** `printerId` null: the location as a whole. */
    rowOf: (printerId: string | null, outcome: RtReconciliationInputRow['outcome']): RtReconciliationInputRow => ({
      ...NO_AMOUNTS,
      printerId,
      rtCheckedAt: readings.clock() ?? now().toISOString(),
      zNumber: null,
      rtCount: printerId === null ? 0 : readings.countOf(printerId),
      gaps: [],
      heldCount: heldCount(),
      outcome,
      detail: printerId === null ? JSON.stringify({ excluded: record.state.owedZ }) : null,
    }),

    /** What was told a moment ago isn't told again, unless somebody waits for it. */
    async send(rows: Rows, { isForced = false } = {}): Promise<void> {
      // The check time is blanked, or no two checks would ever look alike.
      const key = JSON.stringify(rows.map((row) => ({ ...row, rtCheckedAt: '' })));
      const at = now().getTime();
      // Rows that differ in anything else go at once; equal ones wait 15 minutes (900,000 ms).
      if (!isForced && last?.key === key && isWithin(REPEAT_MS, last.at, at)) return;
      try {
        await report(rows);
        // Set only after the report got through, so a failed one isn't held back next time.
        last = { key, at };
      } catch (error) {
        log.warn('chiusura automatica: esito del controllo non mandato al server', messageOf(error));
      }
    },
  };
}

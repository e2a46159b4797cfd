import { onePerApp } from '../../platform/app-memory';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { settle } from '../ledger/card-tx-moves';
import type { OpenLine } from './exchange-plan';
import type { EcrPaymentResponse } from './protocol/responses';

interface HeldLine {
  txId: string;
  /** Done once the line is free and what came on it is written. */
  over: Promise<void>;
  close(): void;
}

/** By terminal: the charges that nobody waits for at the till while the guest may still be paying. */
const held = onePerApp(() => new Map<string, HeldLine>());

export const heldLine = (posId: string): HeldLine | null => held().get(posId) ?? null;

export function holdLine(db: LocalDb, posId: string, txId: string, open: OpenLine<EcrPaymentResponse>): void {
  const line: HeldLine = {
    txId,
    over: open.answer.then(async (answer) => {
      if (answer) await settleLate(db, txId, answer);
      held().delete(posId);
    }),
    close: open.close,
  };
  held().set(posId, line);
}

async function settleLate(db: LocalDb, txId: string, answer: EcrPaymentResponse): Promise<void> {
  try {
    const verdict = await onceDiskIsWell(() => settle(db, txId, answer));
    log.info('carta: esito arrivato dopo l’annullamento', { txId, outcome: answer.outcome, verdict });
  } catch (error) {
    log.error('carta: esito arrivato dopo l’annullamento, non registrato', { txId }, error);
  }
}

/** A terminal has one line, and the next charge needs it. */
export async function freeLine(posId: string): Promise<void> {
  const line = held().get(posId);
  line?.close();
  await line?.over;
}

/** Waits for what still comes on the line, up to a limit. */
export async function awaitLine(line: HeldLine, limitMs: number): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise<void>((resolve) => (timer = setTimeout(resolve, limitMs)));
  await Promise.race([line.over, limit]);
  clearTimeout(timer);
}

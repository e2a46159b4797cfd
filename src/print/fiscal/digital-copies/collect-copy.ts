import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { DigitalCopySchedule } from '../../../printers/fiscal/fiscal-make';
import type { DigitalCopyResult } from '../../../printers/fiscal/readings/digital-receipts';
import { onceDiskIsWell } from '../../../store/db/once-disk-is-well';
import { isHouseTimeSure } from '../../../store/server-clock';
import type { StackCore } from '../../stack/stack-core';
import { nextDigitalCopyStep, settledCopyOf } from './copy-schedule';
import { settleDigitalCopy, type CopySubject } from './settle-copy';

export const DIGITAL_COPY_TO_SEND_WINDOW_MS = 24 * 60 * 60_000;
const EXPIRED_REASON =
  'la RT non ha consegnato la copia digitale in 24 ore: lo scontrino era ancora da inviare al servizio E-Receipt (la RT è senza internet?)';

type Till = Pick<StackCore, 'db' | 'now' | 'sleep' | 'isStopped'>;

interface Collection {
  subject: CopySubject;
  /** Asks the printer once. */
  ask(): Promise<DigitalCopyResult>;
  schedule: DigitalCopySchedule;
  attempt: number;
  waitMs: number;
  /** One that is off still has the copy. */
  isReachable(): boolean;
}

async function answerOf(
  { subject, ask }: Pick<Collection, 'subject' | 'ask'>,
  text: string,
): Promise<DigitalCopyResult> {
  try {
    return await ask();
  } catch (error) {
    const detail = messageOf(error);
    log.warn(text, { paymentId: subject.subjectId, error: detail });
    return { kind: 'not_ready', detail };
  }
}

/**
 * Asks a printer for a document's copy until there is one, or none will come. A copy that the printer itself still has to
 * send stays open, as does one of a printer that is off, and everything when the till is closed. Answers whether the cloud has something to hear.
 */
export async function runDigitalCopyCollection(till: Till, collection: Collection): Promise<boolean> {
  const { db, now, sleep, isStopped } = till;
  const { subject, schedule, isReachable } = collection;
  let { attempt, waitMs } = collection;
  for (;;) {
    if (waitMs > 0) await sleep(waitMs);
    if (isStopped()) return false;
    const answer = await answerOf(collection, 'copia digitale: la RT non ha risposto, si riprova');
    const isOpen = settledCopyOf(answer) === null;
    if (isOpen && isStopped()) return false;
    const step = nextDigitalCopyStep(answer, attempt, schedule);
    if (step.kind === 'to_send' || (step.kind === 'give_up' && isOpen && !isReachable())) return false;
    if (step.kind !== 'retry') {
      return onceDiskIsWell(() => settleDigitalCopy(db, subject, step, now().toISOString()));
    }
    waitMs = step.afterMs;
    attempt++;
  }
}

export interface CopyToSend {
  subject: CopySubject;
  pendingSince: string;
  ask(): Promise<DigitalCopyResult>;
}

/**
 * Asks again for the copies that the printer had yet to send, the oldest first. It sends them in that order: the first one
 * that still waits stands for those behind it, and the next document isn't kept waiting. Answers how many were settled.
 */
export async function runDigitalCopyToSendCheck(
  { db, now, isStopped }: Omit<Till, 'sleep'>,
  copies: readonly CopyToSend[],
): Promise<number> {
  let settled = 0;
  for (const copy of copies) {
    const { subject, pendingSince } = copy;
    if (isStopped()) break;
    const answer = await answerOf(copy, 'copia digitale: la RT non ha risposto al controllo col documento');
    const isExpired = isHouseTimeSure() && now().getTime() - Date.parse(pendingSince) >= DIGITAL_COPY_TO_SEND_WINDOW_MS;
    if (answer.kind === 'to_send' && !isExpired) break;
    const outcome =
      settledCopyOf(answer) ?? (isExpired ? ({ kind: 'give_up', reason: EXPIRED_REASON } as const) : null);
    if (outcome && settleDigitalCopy(db, subject, outcome, now().toISOString())) settled++;
  }
  return settled;
}

import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import { fiscalDateOf } from '../documents/fiscal-date';
import type { FiscalResult } from '../documents/fiscal-result';
import { Z_LIMIT_MS } from '../driver-time';
import { RtUnreachableError } from '../rt-unreachable-error';
import type { Conversation } from './conversation';
import { documentReferenceIn, type DocumentReference } from './wire/answers';
import { X_REPORT, Z_REPORT } from './wire/batches';
import { INFO } from './wire/info-commands';
import { WecError } from './wire/wec-line';

const fourDigits = (value: number) => String(value).padStart(4, '0');
const atNow = ({ line }: Conversation) => ({ at: line.time.now().toISOString() });
const today = ({ line }: Conversation) => fiscalDateOf(line.time.now());

/** Sends something that prints. Answers what the printer refused it with, or null. */
async function send(conversation: Conversation, batch: readonly string[], limitMs?: number): Promise<string | null> {
  conversation.isStale = true;
  try {
    await conversation.line.send(batch, limitMs);
    return null;
  } catch (error) {
    if (!(error instanceof WecError)) throw error;
    conversation.wasRefused = true;
    return error.message;
  }
}

async function readLastDocument({ line }: Conversation): Promise<DocumentReference> {
  const answer = await line.send([INFO.lastDocument]);
  const reference = documentReferenceIn(answer);
  if (!reference) throw new Error(`numero dell'ultimo documento non letto (INFO 10): «${answer.trim()}»`);
  return reference;
}

export async function printDocument(conversation: Conversation, batch: readonly string[]): Promise<FiscalResult> {
  const refusal = await send(conversation, batch);
  if (refusal !== null) return { success: false, error: refusal, ...atNow(conversation) };
  const { zNumber, documentNumber } = await readLastDocument(conversation).catch((error: unknown) => {
    // The document is out. An error that says "never sent" means the question, and would print it again.
    throw new RtUnreachableError(messageOf(error));
  });
  const fiscalNumber = fourDigits(documentNumber);
  const zRepNumber = fourDigits(zNumber ?? 0);
  // It can swallow a batch without a word. These are then another guest's numbers, and a void would cancel that receipt.
  if (zRepNumber + fiscalNumber === conversation.documentBefore) {
    throw new Error(`la RT non ha un documento nuovo (INFO 10): «${conversation.documentBefore}»`);
  }
  return {
    success: true,
    fiscalNumber,
    fiscalDate: today(conversation),
    zRepNumber,
    printerSerialNumber: conversation.serialNumber,
    ...atNow(conversation),
  };
}

export async function printXReport(conversation: Conversation): Promise<FiscalResult> {
  const refusal = await send(conversation, X_REPORT);
  const result = refusal === null ? { success: true } : { success: false, error: refusal };
  return { ...result, ...atNow(conversation) };
}

/** Takes up to a minute and a half, and its answer is often lost: then the number of the day tells. */
export async function printZReport(conversation: Conversation): Promise<FiscalResult> {
  conversation.isStale = true;
  const before = await readLastDocument(conversation);
  try {
    const refusal = await send(conversation, Z_REPORT, Z_LIMIT_MS);
    if (refusal !== null) return { success: false, error: refusal, ...atNow(conversation) };
  } catch (error) {
    const after = await readLastDocument(conversation).catch(() => before);
    if (before.zNumber === null || after.zNumber === null || after.zNumber <= before.zNumber) throw error;
    log.warn('[ditron] azzgio: nessuna risposta, ma il numero Z è avanzato — chiusura riuscita', messageOf(error));
  }
  return {
    success: true,
    // The closure has the number of the day that it ends, as that day's receipts have.
    zRepNumber: before.zNumber === null ? undefined : fourDigits(before.zNumber),
    fiscalDate: today(conversation),
    ...atNow(conversation),
  };
}

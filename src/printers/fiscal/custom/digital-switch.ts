import { log } from '../../../platform/log';
import type { FiscalResult } from '../documents/fiscal-result';
import type { DriverTime } from '../driver-time';
import { isAccepted } from '../epson/answer';
import { isBusy, lacksLicense, refusalOf } from './answer';
import { DIGITAL_ON } from './commands';
import type { CustomLine } from './custom-line';

export type DigitalOutcome = NonNullable<FiscalResult['ereceipt']>;

const BUSY_PAUSE_MS = 500;

/** Makes the next document a digital one. A printer that refuses prints it on paper, which is a receipt all the same. */
export async function armDigital(line: CustomLine, { sleep }: DriverTime): Promise<DigitalOutcome> {
  let reply = await line.postForVerdict(DIGITAL_ON);
  if (isBusy(reply)) {
    await sleep(BUSY_PAUSE_MS);
    reply = await line.postForVerdict(DIGITAL_ON);
  }
  if (isAccepted(reply)) return { applied: true };
  const detail = refusalOf(reply);
  log.warn('[custom] dematerializedOn rifiutato: il documento esce su carta', detail);
  return { applied: false, detail, ...(lacksLicense(reply) && { reason: 'no_license' }) };
}

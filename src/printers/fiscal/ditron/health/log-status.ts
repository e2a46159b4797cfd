import { log } from '../../../../platform/log';
import { memoryOf } from '../rt-memory';
import { faultTexts, flagsIn } from './faults';

interface RawStatus {
  lastClosure: string | undefined;
  status: string | undefined;
  error: string | null;
  /** Only the state and the serial number could be read. */
  isFallback?: boolean;
}

/** For whoever looks into a printer's trouble from afar. Said only when it changes. */
export function logStatus(printerId: string, { lastClosure, status, error, isFallback }: RawStatus): void {
  const flags = flagsIn(status);
  const record = {
    'INFO 12': lastClosure ?? null,
    'INFO 1371': status ?? null,
    bit: flags === null ? null : faultTexts(flags),
    errore: error,
    ...(isFallback ? { ripiego: 'batch respinto per intero: letti solo stato e matricola' } : {}),
  };
  const memory = memoryOf(printerId);
  const text = JSON.stringify(record);
  if (text === memory.loggedStatus) return;
  memory.loggedStatus = text;
  log.info('[ditron] stato della RT', printerId, record);
}

import { log } from '../../../platform/log';
import { flagsIn } from './health/faults';
import { logStatus } from './health/log-status';
import { expectedAnswers, type Answers } from './wire/answers';
import { INFO } from './wire/info-commands';
import { WecError, type WecLine } from './wire/wec-line';

const CONNECT_LIMIT_MS = 8000;
const IN_SERVICE = [4, 6];

/** What the printer has said since the driver connected. */
export interface Conversation {
  readonly line: WecLine;
  readonly serialNumber: string | undefined;
  /** The printer's reference of its last document before and after ours. */
  readonly documentBefore: string | undefined;
  documentAfter: string | undefined;
  lastClosure: string | undefined;
  status: string | undefined;
  readonly flagsAtConnect: number | null;
  /** Something was printed since the status was read. */
  isStale: boolean;
  /** The printer has refused a document. */
  wasRefused: boolean;
}

/** Fails when the printer isn't there, or not in service. */
export async function openConversation(line: WecLine): Promise<Conversation> {
  const start = line.time.elapsed();
  const { answers, error, isFallback } = await readAtConnect(line);
  const [state = '', serialNumber, documentBefore, lastClosure, status] = answers;
  if (!IN_SERVICE.includes(parseInt(state, 10))) {
    throw new Error(`Ditron non in servizio (stato=${parseInt(state, 10)})`);
  }
  logStatus(line.config.id, { lastClosure, status, error, isFallback });
  const ms = Math.round(line.time.elapsed() - start);
  log.info('[ditron] connessa', { state: parseInt(state, 10), serial: serialNumber, ms });
  return {
    line,
    serialNumber,
    documentBefore,
    documentAfter: undefined,
    lastClosure,
    status,
    flagsAtConnect: flagsIn(status),
    isStale: false,
    wasRefused: false,
  };
}

/** Some firmwares refuse the whole batch for a question that they don't know. */
async function readAtConnect(line: WecLine): Promise<Answers & { isFallback: boolean }> {
  const basic = [INFO.state, INFO.serialNumber];
  try {
    const commands = [...basic, INFO.lastDocument, INFO.lastClosure, INFO.status];
    return { ...(await line.read('connect', commands, CONNECT_LIMIT_MS)), isFallback: false };
  } catch (error) {
    if (!(error instanceof WecError)) throw error;
    const text = await line.send(basic, CONNECT_LIMIT_MS);
    return { ...expectedAnswers(text, basic.length), error: error.message, isFallback: true };
  }
}

import { messageOf } from '../../../../domain/message-of';
import { log } from '../../../../platform/log';
import { toFiscalDateDigits } from '../../documents/fiscal-date';
import type { RtInfo } from '../../readings/records';
import { beforeError, dayOpenIn, documentReferenceIn } from '../wire/answers';
import { ENTRIES, ERECEIPTS_ENABLED, ERECEIPTS_WAITING, INFO } from '../wire/info-commands';
import type { WecLine } from '../wire/wec-line';
import { entriesIn, integerAt } from './entries';

/** The commands in the order in which they are sent, with what each tells. */
const QUESTIONS: readonly (readonly [command: string, ...fields: (keyof RtInfo)[]])[] = [
  [INFO.serialNumber, 'serialNumber'],
  [INFO.firmware, 'firmware'],
  [INFO.dayState, 'dayOpen'],
  [INFO.lastDocument, 'lastZNumber', 'lastDocumentNumber'],
  [INFO.lastClosure, 'lastZDate'],
  [INFO.state],
  [INFO.pendingFiles, 'pendingAdeFiles'],
  ['INFO CODICE=21'],
  [ENTRIES, 'dailyDocumentCount', 'dailyTotalCents'],
  [ERECEIPTS_ENABLED, 'ereceipt'],
  [ERECEIPTS_WAITING, 'ereceipt'],
];
const ONE_LINE_EACH = 8;

export async function readInfo(line: WecLine): Promise<RtInfo> {
  const answers = answersIn(await ask(line));
  const [serialNumber, firmware, dayState, lastDocument, lastClosure, , pendingFiles, , entryLines, enabled, waiting] =
    answers.map(([text]) => text);
  const unreadable = new Set<string>(QUESTIONS.slice(answers.length).flatMap(([, ...fields]) => fields));
  const field = <Value>(name: keyof RtInfo, value: Value | null | undefined): Value | null => {
    if (value == null) unreadable.add(name);
    return value ?? null;
  };

  const reference = documentReferenceIn(lastDocument);
  const lastZ = reference?.zNumber == null ? null : Math.max(0, reference.zNumber - 1);
  const entries = entriesIn(entryLines === undefined ? [] : answers[ONE_LINE_EACH]!);
  const ereceipt = ereceiptOf(enabled, waiting);
  if (!ereceipt || (ereceipt.enabled && ereceipt.pending === null)) unreadable.add('ereceipt');
  return {
    serialNumber: field('serialNumber', serialNumber),
    firmware: field('firmware', firmware),
    dayOpen: field('dayOpen', dayOpenIn(dayState)),
    lastZNumber: field('lastZNumber', lastZ),
    lastDocumentNumber: field('lastDocumentNumber', reference?.documentNumber),
    lastZDate: field('lastZDate', toFiscalDateDigits(lastClosure)),
    pendingAdeFiles: field('pendingAdeFiles', countIn(pendingFiles)),
    dailyDocumentCount: field('dailyDocumentCount', integerAt(entries, 3)),
    dailyTotalCents: field('dailyTotalCents', integerAt(entries, 2)),
    ereceipt,
    // This make doesn't say.
    rtDateTime: null,
    dailyRefundCents: null,
    dailyVoidCents: null,
    grandTotalCents: null,
    rejectedAdeFiles: null,
    certificateExpiry: null,
    periodicCheckDue: null,
    departments: null,
    readAt: line.time.now().toISOString(),
    unreadable: [...unreadable],
  };
}

async function ask(line: WecLine): Promise<string> {
  try {
    const text = await line.send(QUESTIONS.map(([command]) => command));
    log.info('[ditron] readInfo: risposta grezza', text);
    return text;
  } catch (error) {
    log.warn('[ditron] readInfo fallita', messageOf(error));
    return '';
  }
}

/**
 * The lines that answer each question, up to the first that has none. Only the entries come in several lines, so what
 * follows them is found from the end, or by its looks when the printer stopped in the middle.
 */
function answersIn(text: string): string[][] {
  const { lines, error } = beforeError(text);
  const rest = lines.slice(ONE_LINE_EACH);
  const others = rest.findIndex((line) => !/^(\d+\s*,|#)/.test(line));
  const entryCount = error === null ? Math.max(0, rest.length - 2) : others === -1 ? rest.length : others;
  const answers = [
    ...lines.slice(0, ONE_LINE_EACH).map((line) => [line]),
    rest.slice(0, entryCount),
    ...rest.slice(entryCount).map((line) => [line]),
  ];
  const missing = answers.findIndex((answer) => answer.length === 0);
  return answers.slice(0, missing === -1 ? QUESTIONS.length : missing);
}

const countIn = (text: string | undefined) => (/^\d+$/.test(text ?? '') ? Number(text) : null);

function ereceiptOf(enabled: string | undefined, waiting: string | undefined): RtInfo['ereceipt'] {
  if (enabled !== '0' && enabled !== '1') return null;
  return { enabled: enabled === '1', pending: countIn(waiting), rejected: null };
}

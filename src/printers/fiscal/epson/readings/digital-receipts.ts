/*
 * Asks the printer what became of digital receipts, through command 9226 and fixed columns in its
 * answer. One use lists the outcomes of the current day's latest documents, the other finds the
 * customer's link for a single document. Both turn a failed question into a partial list or a
 * result instead of throwing, except that the list needs the printer's position first and fails
 * without it.
 */
import { messageOf } from '../../../../domain/message-of';
import { log } from '../../../../platform/log';
import {
  ERECEIPT_OUTCOMES_LIMIT,
  failed,
  type DigitalCopyResult,
  type EreceiptOutcomes,
} from '../../readings/digital-receipts';
import { RtUnreachableError } from '../../rt-unreachable-error';
import type { EpsonLine } from '../epson-line';
import { rtDateOf, shortDate, textAt } from './columns';
import { readPosition } from './counters';

export interface DocumentNumbers {
  zNumber: number | string;
  documentNumber: number | string;
  /** DDMMYY. */
  date: string;
}

/**
 * Codes not listed here give undefined: the list leaves such a document out, the link reports a
 * failure.
 */
const OUTCOMES: Record<string, EreceiptOutcomes['documents'][number]['result']> = {
  '00': 'sent',
  '01': 'to_send',
  '03': 'rejected',
  '05': 'not_found',
};

/** What the e-receipt service made of a document. */
function askAbout(line: EpsonLine, { zNumber, documentNumber, date }: DocumentNumbers): Promise<string> {
  // Numbers and padded texts come out alike: Z 1 and document 12, or 0001 and 0012, both make
  // 00010012.
  const numbers = [zNumber, documentNumber].map((number) => String(number).padStart(4, '0')).join('');
  return line.readDirectIo('9226', `00000000${numbers}${date}00`);
}

const outcomeIn = (data: string) => OUTCOMES[data.slice(22, 24)];
const codeIn = (data: string) => textAt(data, 24, 29) || null;

export async function readEreceiptOutcomes(line: EpsonLine, now: () => Date): Promise<EreceiptOutcomes> {
  const { rtDateTime, closures, lastDocument } = await readPosition(line);
  const zNumber = closures + 1;
  const fiscalDate = rtDateOf(rtDateTime);
  const date = shortDate(fiscalDate);
  const documents: EreceiptOutcomes['documents'] = [];
  // Newest first, down to document 1 at the lowest. With lastDocument at 0 the loop doesn't run
  // and the list is empty.
  const first = Math.max(1, lastDocument - ERECEIPT_OUTCOMES_LIMIT + 1);
  for (let documentNumber = lastDocument; documentNumber >= first; documentNumber--) {
    try {
      const data = await askAbout(line, { zNumber, documentNumber, date });
      const result = outcomeIn(data);
      if (result) documents.push({ fiscalNumber: documentNumber, result, code: codeIn(data) });
    } catch (error) {
      // An unreachable printer ends the loop but keeps what was gathered; after another error the
      // next document still gets its turn.
      if (error instanceof RtUnreachableError) break;
      log.warn('[epson] readEreceiptOutcomes: 9226 rifiutato', messageOf(error));
    }
  }
  return { readAt: now().toISOString(), zRepNumber: zNumber, fiscalDate, documents };
}

/** Where the customer finds a document. */
export async function readDocumentLink(line: EpsonLine, document: DocumentNumbers): Promise<DigitalCopyResult> {
  try {
    return linkIn(await askAbout(line, document));
  } catch (error) {
    // Not reaching the printer says nothing about the document, so it isn't reported as failed.
    return error instanceof RtUnreachableError ? { kind: 'not_ready' } : failed(messageOf(error));
  }
}

function linkIn(data: string): DigitalCopyResult {
  // The outcome stands in columns 22 and 23, so less than 24 characters can't hold it.
  if (data.length < 24) return failed(`9226: risposta illeggibile («${data}»)`);
  const code = codeIn(data) ?? 'n/d';
  switch (outcomeIn(data)) {
    case 'to_send':
      return { kind: 'to_send' };
    case 'not_found':
      return { kind: 'not_ready' };
    case 'rejected':
      return failed(`Scontrino digitale rifiutato dal server E-Receipt (codice ${code})`);
    case 'sent': {
      // The link is put together from two columns that stand in the opposite order: the base
      // begins at 199, the identifier that goes after it at 159.
      const base = textAt(data, 199, 454);
      const id = textAt(data, 159, 199);
      const customerType = data.slice(29, 31);
      if (base === '') {
        return failed(`Nessun link del server E-Receipt (codice ${code}): la RT non tiene il PDF`);
      }
      // The other types name the customer in the link.
      return (customerType === '03' || customerType === '05') && id !== ''
        ? { kind: 'link', url: base + id }
        : failed(`Link non utilizzabile (tipo cliente ${customerType}): serve un UUID anonimo`);
    }
    default:
      return failed(`9226: esito non previsto («${data.slice(22, 24)}»)`);
  }
}

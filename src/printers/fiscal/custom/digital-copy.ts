import { messageOf } from '../../../domain/message-of';
import { toBase64 } from '../../../platform/base64';
import { HttpFailure } from '../../../platform/http/send-once';
import type { HttpResponse } from '../../../platform/http/response-reader';
import { log } from '../../../platform/log';
import type { VoidRef } from '../documents/void-ref';
import { isAccepted } from '../epson/answer';
import { type DigitalCopyResult, failed } from '../readings/digital-receipts';
import { RtUnreachableError } from '../rt-unreachable-error';
import { isBusy, numberOf, refusalOf, textOf } from './answer';
import { deleteDigital, GET_DIGITAL } from './commands';
import type { CustomLine } from './custom-line';

const NOT_READY: DigitalCopyResult = { kind: 'not_ready' };
/** Takes a document's PDF off the printer, which keeps it until somebody does. */
export async function collectDigitalCopy(line: CustomLine, receipt: VoidRef): Promise<DigitalCopyResult> {
  let reply: string;
  try {
    reply = await line.postForVerdict(GET_DIGITAL);
  } catch (error) {
    return error instanceof RtUnreachableError ? NOT_READY : failed(messageOf(error));
  }
  if (!isAccepted(reply)) return isBusy(reply) ? NOT_READY : failed(refusalOf(reply));
  const link = textOf(reply, 'pdfLink');
  if (!link || !numberOf(reply, 'readyCount')) return NOT_READY;

  const path = ownPdfPath(link, receipt);
  let pdf: HttpResponse;
  try {
    pdf = await line.download(path);
  } catch (error) {
    const isCut = error instanceof HttpFailure && error.kind === 'cut';
    return isCut
      ? { kind: 'not_ready', detail: `PDF non letto dalla risposta della RT: ${messageOf(error)}` }
      : NOT_READY;
  }
  const { status, body } = pdf;
  if (status === 404 || status >= 500) return NOT_READY;
  if (status < 200 || status > 299) return failed(`Download del PDF rifiutato dalla RT (HTTP ${status})`);
  if (body.length === 0) return failed('La RT ha dato un PDF vuoto');
  await discard(line, path);
  return { kind: 'file', contentType: 'application/pdf', base64: toBase64(body) };
}

/** The printer names the PDF that has waited longest, which may be another document's. Ours lies beside it. */
function ownPdfPath(link: string, receipt: VoidRef): string {
  const { fiscalDate, zRepNumber, fiscalNumber, printerSerialNumber } = receipt;
  const nameAt = link.lastIndexOf('/') + 1;
  const date = fiscalDate.slice(4) + fiscalDate.slice(2, 4) + fiscalDate.slice(0, 2);
  const prefix = `${date}_Z${zRepNumber}_N${fiscalNumber}_`;
  return link.startsWith(prefix, nameAt) ? link : `${link.slice(0, nameAt)}${prefix}${printerSerialNumber}.pdf`;
}

async function discard(line: CustomLine, path: string): Promise<void> {
  try {
    const reply = await line.post(deleteDigital(path));
    if (!isAccepted(reply)) log.warn('[custom] deleteDematerialized rifiutato', path);
  } catch (error) {
    log.warn('[custom] deleteDematerialized fallito', messageOf(error));
  }
}

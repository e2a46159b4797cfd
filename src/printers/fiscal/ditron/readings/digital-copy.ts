import { messageOf } from '../../../../domain/message-of';
import { toBase64 } from '../../../../platform/base64';
import { HttpFailure } from '../../../../platform/http/send-once';
import type { VoidRef } from '../../documents/void-ref';
import { type DigitalCopyResult, failed } from '../../readings/digital-receipts';
import type { WecLine } from '../wire/wec-line';

/** The picture that the printer makes of each document, a while after it came out. */
export async function collectDigitalCopy(
  line: WecLine,
  { zRepNumber, fiscalNumber }: VoidRef,
): Promise<DigitalCopyResult> {
  try {
    const path = `/digitalreceipt/images?number=${zRepNumber}${fiscalNumber}&format=png`;
    const { status, body } = await line.get(path);
    if (status === 404 || status >= 500) return { kind: 'not_ready' };
    if (status === 403) {
      return failed(
        'La RT rifiuta l’export dello scontrino digitale (HTTP 403): la lettura delle memorie è disabilitata',
      );
    }
    if (status < 200 || status > 299) {
      return failed(`Export dello scontrino digitale rifiutato dalla RT (HTTP ${status})`);
    }
    if (body.length === 0) return failed('La RT ha dato un PNG vuoto');
    return { kind: 'file', contentType: 'image/png', base64: toBase64(body) };
  } catch (error) {
    if (!(error instanceof HttpFailure)) return failed(messageOf(error));
    return error.kind === 'cut'
      ? { kind: 'not_ready', detail: `PNG non letto dalla risposta della RT: ${error.message}` }
      : { kind: 'not_ready' };
  }
}

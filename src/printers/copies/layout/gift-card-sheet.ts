import { formatCentsAsEuro } from '../../fiscal/documents/printed-text';
import type { CourtesyCopyPayload } from '../copy-payload';
import { groupedCode, lastValidDay } from '../voucher-code';
import { BLANK, centred, type CopyItem, type CopyLayout } from './copy-layout';
import { filled, streetLine } from './parties';

export function giftCardSheet({ locationName, emitter, totalCents, giftCard }: CourtesyCopyPayload): CopyLayout {
  const address = emitter ? filled(streetLine(emitter), emitter.legalCity).join(', ') : '';
  return [
    centred(locationName, 'tall'),
    ...filled(address).map((line) => centred(line)),
    BLANK,
    centred('GIFT CARD', 'bold'),
    centred(formatCentsAsEuro(totalCents, ','), 'heading'),
    BLANK,
    centred('Codice'),
    centred(groupedCode(giftCard?.code ?? ''), 'bold'),
    ...(giftCard ? [centred(`Valida fino al ${lastValidDay(giftCard.expiresAt)}`)] : []),
    { kind: 'rule' },
    { kind: 'rule' },
    { kind: 'notice', text: 'Non è un documento fiscale' },
    BLANK,
    ...scannableCode(giftCard?.code),
  ];
}

const scannableCode = (code: string | undefined): CopyItem[] =>
  code ? [{ kind: 'qr', value: code, size: 6, model: 2 }, centred(code)] : [centred('Codice non disponibile.')];

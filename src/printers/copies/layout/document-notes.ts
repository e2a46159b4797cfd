import { houseWall } from '../../../domain/time/house-zone';
import type { CourtesyCopyPayload } from '../copy-payload';
import { paymentPublicUrl } from '../payment-public-url';
import { BLANK, centred, left, type CopyItem } from './copy-layout';

const NOT_FISCAL_LINE = 'Documento NON fiscale';
const OFFLINE_QR_NOTE = 'Il documento sarà consultabile online quando questa cassa tornerà in linea.';

/** "07-03-2026 20:15:09" */
export function sheetDateTime(instant: string): CopyItem {
  const [day = '', time = ''] = houseWall(new Date(instant)).toJSON()?.split('T') ?? [];
  return centred(`${day.split('-').reverse().join('-')} ${time.slice(0, 8)}`);
}

export const cardLine = ({ cardAuthCode }: CourtesyCopyPayload): CopyItem[] =>
  cardAuthCode ? [left(`PAGAMENTO CARTA - aut. ${cardAuthCode}`)] : [];

/** Where the guest finds the document itself. The cloud has to know the payment first. */
export const documentQr = ({ serverPaymentId }: CourtesyCopyPayload, caption: string): CopyItem[] =>
  serverPaymentId
    ? [centred(caption, 'bold'), { kind: 'qr', value: paymentPublicUrl(serverPaymentId), size: 5, model: null }, BLANK]
    : [centred(OFFLINE_QR_NOTE), BLANK];

export const notFiscalFooter = (legalLine: string): CopyItem[] => [centred(NOT_FISCAL_LINE), centred(legalLine), BLANK];

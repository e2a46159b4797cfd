import { isRecord } from '../../json';
import { filledText, instantText } from '../../json-shape';

export const RECEIPT_URGENT_MESSAGE_TYPE = 'receipt_urgent';

/** Asks the hub to print a waiting receipt before the others: a guest stands at the till for it. */
export interface ReceiptUrgentMessage {
  type: typeof RECEIPT_URGENT_MESSAGE_TYPE;
  urgent: { paymentId: string; locationId: string; requestedAt: string };
}

export function isReceiptUrgentMessage(message: unknown): message is ReceiptUrgentMessage {
  if (!isRecord(message) || message.type !== RECEIPT_URGENT_MESSAGE_TYPE || !isRecord(message.urgent)) return false;
  const { paymentId, locationId, requestedAt } = message.urgent;
  return filledText(paymentId) !== null && typeof locationId === 'string' && instantText(requestedAt) !== null;
}

import { env } from '../../accounts/session/env';

export const PAYMENT_PUBLIC_BASE_URL = `${env.appUrl}/payment`;

/** Where guests find the document of their payment. */
export function paymentPublicUrl(serverPaymentId: string): string {
  if (serverPaymentId === '') {
    throw new Error('paymentPublicUrl: the server payment id is empty — there is no document to point at');
  }
  return `${PAYMENT_PUBLIC_BASE_URL}/${encodeURIComponent(serverPaymentId)}`;
}

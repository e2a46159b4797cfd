import { executeGraphql } from '../../api/execute-graphql';
import { GraphqlRequestError } from '../../api/graphql-executor';
import { PosRedeemLegacyPresenceDocument } from '../../api/operations/tills/legacy-presence';
import type { LegacyPresenceStatus } from '../../api/schema-enums';
import { NOT_INVOICING_QR_MESSAGE } from '../company-data/invoicing-qr-reader';

/** Who may use up vouchers. */
export const LEGACY_PRESENCE_PERMISSION = 'voucher.redeem';
export const PRESENCE_CONFIRMED_MESSAGE = 'Buono confermato';

export type PresenceStatus = LegacyPresenceStatus | 'denied' | 'offline' | 'timeout' | 'failed';

/** Asks whether a voucher of the older kind, good once a day, counts here. Every failure is an answer too. */
export async function redeemLegacyPresence(locationId: string, code: string): Promise<PresenceStatus> {
  try {
    const answer = await executeGraphql(PosRedeemLegacyPresenceDocument, { locationId, code });
    return answer.redeemLegacyPresence.status;
  } catch (error) {
    if (!(error instanceof GraphqlRequestError)) return 'offline';
    if (error.timedOut) return 'timeout';
    if (!error.serverAnswered) return 'offline';
    return error.code === 'PERMISSION_DENIED' ? 'denied' : 'failed';
  }
}

const NOTICES: Record<Exclude<PresenceStatus, 'CONFIRMED'>, string> = {
  USED: 'Buono già usato oggi',
  INVALID: 'QR non valido',
  // Where nobody takes such vouchers the code is simply the wrong one.
  NOT_CONFIGURED: NOT_INVOICING_QR_MESSAGE,
  denied: NOT_INVOICING_QR_MESSAGE,
  offline: 'Serve la connessione per verificare il buono',
  timeout:
    'Il server non ha risposto in tempo. Inquadra di nuovo il buono: se risulta già usato, l’uso era andato a buon fine.',
  failed: 'Non è stato possibile verificare il buono: riprova.',
};

export interface PresenceAction {
  kind: 'confirmed' | 'notice';
  message: string;
}

export const legacyPresenceAction = (status: PresenceStatus): PresenceAction =>
  status === 'CONFIRMED'
    ? { kind: 'confirmed', message: PRESENCE_CONFIRMED_MESSAGE }
    : { kind: 'notice', message: NOTICES[status] ?? NOTICES.failed };

import { accountQrDoneText, type AccountQrOutcome } from '../../customers/scanner/read-account-qr';

export const CARD_TITLE = 'Tessera del cliente';

/** Why a customer's card can't be read now, or null. */
export function cardOffReason({
  canWriteCustomer,
  orderOffReason,
  orderId,
}: {
  canWriteCustomer: boolean;
  /** Why the order can't be changed. */
  orderOffReason?: string;
  orderId: string;
}): string | null {
  if (!canWriteCustomer) return 'Con questo accesso la tessera del cliente non si legge.';
  if (orderOffReason !== undefined) return orderOffReason;
  return orderId === '' ? 'Non c’è ancora un ordine aperto: aggiungi un prodotto e rileggi la tessera.' : null;
}

/** What the reading of a card did to the order. */
export function cardOnOrderText({
  outcome,
  name,
  already,
  previousName,
  pickupUpdated,
}: {
  outcome: AccountQrOutcome;
  name: string;
  /** The customer was on the order before. */
  already: boolean;
  /** Whose order it was. */
  previousName: string | null;
  pickupUpdated: boolean;
}): string {
  const pickup = pickupUpdated ? ', e nome e telefono del ritiro ora sono i suoi' : '';
  const inPlaceOf = previousName === null ? '' : `, al posto di ${previousName}`;
  const clause = already ? `è già su quest’ordine${pickup}` : `ora è sull’ordine${inPlaceOf}`;
  const card = accountQrDoneText(outcome, name);
  return card === null ? `${name}: ${clause}.` : `${card} Il cliente ${clause}.`;
}

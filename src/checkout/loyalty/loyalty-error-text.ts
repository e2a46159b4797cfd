import { serverAnswered } from '../../api/graphql-executor';
import { diskTextOr } from '../../store/db/disk-error';
import { ruleText } from '../../sync/refusals/rule-text';
import { OFFLINE_REASON } from './online-block';

export const UNUSABLE_GIFT_CARD = {
  expired: 'Questa gift card è scaduta.',
  revoked: 'Questa gift card è stata revocata.',
  empty: 'Questa gift card non ha più credito.',
  elsewhere: 'Questa gift card vale in un’altra sede.',
};

const REFUSALS: ReadonlyMap<unknown, string> = new Map([
  ['loyalty_insufficient_points', 'Il cliente non ha abbastanza punti per questo premio.'],
  ['loyalty_customer_required', 'Per usare un premio serve un cliente sull’ordine.'],
  ['loyalty_reward_not_found', 'Questo premio non esiste più: riapri l’ordine per vedere quelli attuali.'],
  ['coupon_not_found', 'Nessun coupon con questo codice.'],
  ['coupon_not_started', 'Questo coupon non è ancora valido.'],
  ['coupon_expired', 'Questo coupon è scaduto.'],
  ['coupon_exhausted', 'Questo coupon ha finito gli usi.'],
  ['coupon_customer_limit', 'Questo cliente ha già usato il coupon tutte le volte consentite.'],
  ['coupon_customer_required', 'Questo coupon vale solo con un cliente sull’ordine: sceglilo, poi riprova.'],
  ['coupon_already_applied', 'Questo coupon è già sul conto.'],
  ['gift_card_not_found', 'Nessuna gift card con questo codice.'],
  ['gift_card_expired', UNUSABLE_GIFT_CARD.expired],
  ['gift_card_revoked', UNUSABLE_GIFT_CARD.revoked],
  ['gift_card_wrong_location', UNUSABLE_GIFT_CARD.elsewhere],
  ['gift_card_empty', UNUSABLE_GIFT_CARD.empty],
  ['gift_card_amount_invalid', 'L’importo non è valido.'],
  ['gift_card_invoice_unsupported', 'Con la gift card si emette lo scontrino, non la fattura.'],
  ['discount_on_paid_item', 'Il conto ha già un incasso: premi e coupon si usano prima di incassare.'],
  ['discount_exceeds_total', 'Lo sconto supera il totale del conto.'],
  ['order_already_settled', 'Questo ordine è già stato incassato.'],
]);

/** Why points, a coupon or a gift card weren't taken. */
export function loyaltyErrorText(error: unknown): string {
  if (!serverAnswered(error)) return diskTextOr(error, OFFLINE_REASON);
  const rule = error.extensions?.rule;
  if (typeof rule === 'string' && rule !== '') return REFUSALS.get(rule) ?? ruleText(rule);
  if (error.code === 'PERMISSION_DENIED') return ruleText('permission_missing');
  return 'Il server non ha accettato la richiesta: riprova.';
}

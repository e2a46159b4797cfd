import type { PriceRefusal } from '../../sync/gestures/prices/update-price';

export const PRICE_REFUSAL_TEXT: Record<PriceRefusal, string> = {
  not_a_priced_row: 'Questa riga non ha un prezzo da cambiare: scegli un piatto.',
  order_already_paid: 'L’ordine ha già un incasso: il prezzo non si cambia più.',
  orphans_discount: 'Con questo prezzo uno sconto resterebbe senza piatti a cui applicarsi: togli prima lo sconto.',
};

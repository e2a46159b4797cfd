import { keyedPriceIsProtected } from '../../../accounts/authorize/protected-changes';
import { log } from '../../../platform/log';
import { doAddOrderItemAtPrice } from '../../../sync/gestures/prices/add-at-price';
import { PriceChangeRefusedError } from '../../../sync/gestures/prices/update-price';
import { RefusedGestureError } from '../../../sync/gestures/refused-gesture';
import { ruleText } from '../../../sync/refusals/rule-text';
import type { TillItem, TillItemTarget } from '../../free-line/till-item';
import { PRICE_REFUSAL_TEXT } from '../../keypad/price-refusal-text';
import type { RegisterPage } from '../register-page';

/** Adds what was typed, or answers why not: the question then stays open with it. */
export async function addTillItem(page: RegisterPage, target: TillItemTarget, item: TillItem): Promise<string | null> {
  const { product, pick } = target;
  // A product without a price takes the typed one as its own.
  const line = { ...target.line, unitPriceCents: pick.kind === 'askName' ? target.line.unitPriceCents : null };
  if (pick.modifiers !== null) {
    // The cloud refuses the dish without them, and the whole order would wait behind it.
    const { name: lineName, ...facts } = item;
    const { orderId } = page;
    page.ask({ kind: 'modifiers', target: { mode: 'new', product, lineName, orderId, line, ...facts } });
    return null;
  }

  const isProtected = keyedPriceIsProtected(item.unitPriceCents, line.unitPriceCents);
  const approval = await page.approve(isProtected ? { gesture: 'priceChange', subject: item.name } : null);
  const { dialog } = page.state;
  const isAsked = dialog?.kind === 'tillItem' && dialog.target === target;
  if (!approval || !isAsked) return null;
  const { db, orderId, courseItemId } = page;
  const { quantity, unitPriceCents: keyedCents } = line;
  try {
    const added = { ...item, orderId, productId: product.id, quantity, courseItemId };
    doAddOrderItemAtPrice(db, added, keyedCents, approval.signer);
  } catch (error) {
    if (error instanceof PriceChangeRefusedError) {
      log.info('cassa: prezzo battuto non applicato', error.message);
      return PRICE_REFUSAL_TEXT[error.reason];
    }
    if (error instanceof RefusedGestureError) return ruleText(error.rule);
    log.error('cassa: riga a compilazione non aggiunta', error);
    return 'Non è stato possibile aggiungere la riga. Riprova.';
  }
  page.closeDialog();
  page.changed();
  return null;
}

import { keyedPriceIsProtected } from '../../../accounts/authorize/protected-changes';
import { isPricedByItsOption, productPick, type ProductPick } from '../../../menu/product-pick';
import type { CatalogProduct } from '../../../store/catalogue/records';
import { readItems } from '../../../store/orders/work-order-item';
import { hasUnknownPayments } from '../../../store/payments/collected-money';
import { paidItemQuantitiesOf } from '../../../store/payments/payment-history';
import type { UserId } from '../../../store/permissions/ids';
import { doAddOrderItem } from '../../../sync/gestures/lines/add-item';
import { doUpdateItemQuantity } from '../../../sync/gestures/lines/item-quantity';
import { doAddOrderItemAtPrice } from '../../../sync/gestures/prices/add-at-price';
import { ruleText } from '../../../sync/refusals/rule-text';
import { keyedTapOf, type KeyedLine } from '../../keypad/keyed-tap';
import { mergeTarget } from '../../selection/merge-target';
import type { RegisterPage } from '../register-page';
import { channelProduct, NOT_IN_CATALOGUE } from './channel-products';

const NOT_ADDED = 'Non è stato possibile aggiungere il prodotto';

/** A tap on a product, with whatever the keypad has typed before it. */
export async function pickProduct(page: RegisterPage, productId: string): Promise<void> {
  const product = channelProduct(page, productId);
  if (!product) return page.failed(NOT_IN_CATALOGUE, new Error(`unknown product ${productId}`));
  const pick = productPick(product);
  if (pick.kind === 'off') return;
  page.tellDisplay({ type: 'productTapped' });
  page.dropPaid();

  const tap = keyedTapOf({
    pick,
    pricedByOption: isPricedByItsOption(product),
    mode: page.state.keypadMode,
    typed: page.keyed.get(),
  });
  if (tap.kind === 'refused') return page.blocked(ruleText(tap.rule));
  // A line that was chosen before is soon out of sight, and would change along with the next.
  page.selection.clear();
  if (tap.kind === 'tillPrice') {
    const { quantity, unitPriceCents, vatRateBasisPoints } = tap;
    endKeypadMode(page, tap);
    return add(page, (orderId) => {
      const line = { orderId, productId, name: product.name, quantity, unitPriceCents, vatRateBasisPoints };
      doAddOrderItem(page.db, { ...line, till: { price: true }, courseItemId: page.courseItemId });
    });
  }
  if (pick.kind !== 'add') {
    if (page.orderToFill() === null) return;
    page.ask({ kind: 'tillItem', target: { product, pick, line: tap.line } });
    return endKeypadMode(page, tap);
  }
  if (tap.kind === 'modifiers') {
    const orderId = page.orderToFill();
    if (orderId === null) return;
    const { unitPriceCents, vatRateBasisPoints } = pick;
    const line = { product, lineName: product.name, unitPriceCents, vatRateBasisPoints, orderId, line: tap.line };
    page.ask({ kind: 'modifiers', target: { mode: 'new', ...line } });
    return endKeypadMode(page, tap);
  }

  const { line } = tap;
  // Before anything is awaited: a second tap in the same turn is one more piece, and not as many as were typed.
  endKeypadMode(page, tap);
  const isProtected = keyedPriceIsProtected(pick.unitPriceCents, line.unitPriceCents);
  const approval = await page.approve(isProtected ? { gesture: 'priceChange', subject: product.name } : null);
  if (approval) add(page, (orderId) => addOrMerge(page, { orderId, product, pick, line, ...approval }));
}

function add(page: RegisterPage, write: (orderId: string) => void): void {
  const orderId = page.orderToFill();
  if (orderId !== null) page.attempt(NOT_ADDED, () => write(orderId));
}

function endKeypadMode(page: RegisterPage, { endsMode }: { endsMode: boolean }): void {
  if (endsMode) page.changeKeypadMode(null);
}

interface PickedLine {
  orderId: string;
  product: CatalogProduct;
  pick: Extract<ProductPick, { kind: 'add' }>;
  line: KeyedLine;
  /** Who answers for a keyed price. */
  signer: UserId | null;
}

function addOrMerge({ db, courseItemId }: RegisterPage, { orderId, product, pick, line, signer }: PickedLine): void {
  const { unitPriceCents, vatRateBasisPoints } = pick;
  const { quantity, unitPriceCents: keyedCents } = line;
  const tap = { productId: product.id, unitPriceCents, courseItemId };
  const mayRaise = keyedCents === null && !hasUnknownPayments(db, orderId);
  const raised = mayRaise && mergeTarget(readItems(db, orderId), tap, paidItemQuantitiesOf(db, orderId));
  if (raised) return doUpdateItemQuantity(db, raised.id, raised.quantity + quantity);
  doAddOrderItemAtPrice(db, { ...tap, orderId, name: product.name, vatRateBasisPoints, quantity }, keyedCents, signer);
}

import { approvalOf, keyedPriceIsProtected } from '../../../accounts/authorize/protected-changes';
import { priceAfterChoice, priceOfDish } from '../../../domain/order-lines/dish-price';
import { isLive } from '../../../domain/order-lines/order-item';
import { readItem, readItems } from '../../../store/orders/work-order-item';
import { paidRuleOf } from '../../../store/payments/paid-lines';
import { doSetItemNote } from '../../../sync/gestures/lines/notes';
import { doSetOrderItemModifiers } from '../../../sync/gestures/modifiers/set-item-modifiers';
import { doAddOrderItemAtPrice } from '../../../sync/gestures/prices/add-at-price';
import { withSigner } from '../../../sync/outbox/queue/enqueue';
import { ruleText } from '../../../sync/refusals/rule-text';
import type { ModifierEntry } from '../../modifiers/modifier-draft';
import type { LineControls, ModifierCarry, ModifierChoice, ModifierTarget } from '../../modifiers/modifier-target';
import { chosenModifiers } from '../../../sync/gestures/lines/chosen-modifiers';
import type { RegisterPage } from '../register-page';
import { canSplitLine, canStepLine, splitLine, stepLine } from './order-lines';
import { channelProduct, NOT_IN_CATALOGUE } from './channel-products';

const LOST_OPTION =
  'Una variante di questo piatto non è più a catalogo: per cambiarlo, togli il piatto e rimettilo con le varianti di oggi.';

/** Opens the modifiers of a line, over what a piece just split off it was given so far. */
export function openModifiers(page: RegisterPage, itemId: string, carry?: ModifierCarry): void {
  const { db, orderId } = page;
  const lines = readItems(db, orderId);
  const line = lines.find(({ id }) => id === itemId);
  if (!line?.productId || !isLive(line)) return;
  const rule = paidRuleOf(db, line);
  if (rule !== null) return page.blocked(ruleText(rule));
  const product = channelProduct(page, line.productId);
  if (!product) return page.blocked(NOT_IN_CATALOGUE);
  const { name: lineName, unitPriceCents, note } = line;
  const chosen = chosenModifiers(line, lines, product);
  const current = chosen.filter((choice) => choice !== null);
  // Saving would drop it, and with it perhaps somebody's allergy.
  if (current.length < chosen.length) return page.blocked(LOST_OPTION);
  // Another till may send it while its modifiers are being chosen.
  const isInKitchen = () => readItem(db, itemId)?.status !== 'new';
  const facts = { product, lineName, orderId, itemId, unitPriceCents, note, isInKitchen, current, carry };
  page.ask({ kind: 'modifiers', target: { mode: 'existing', ...facts } });
}

/** What can be done to the line itself while its modifiers are open; null for one that isn't in the order yet. */
export function lineControls(page: RegisterPage, target: ModifierTarget): LineControls | null {
  const lines = page.state.snapshot.items;
  const line = target.mode === 'existing' && lines.find(({ id }) => id === target.itemId);
  if (!line || !isLive(line) || page.writeReason) return null;
  const canStep = canStepLine(page, line);
  return {
    quantity: line.quantity,
    canStep,
    canSplit: canStep && canSplitLine(page, line, lines),
    onStep: (by) => stepLine(page, line.id, by),
    onSplit: (carry) => void splitLine(page, line.id, (pieceId) => openModifiers(page, pieceId, carry)),
  };
}

/** Whether the dish still has the modifiers and the note that the operator began with. */
function isAsOpened({ db, orderId }: RegisterPage, target: Extract<ModifierTarget, { mode: 'existing' }>): boolean {
  const lines = readItems(db, orderId);
  const line = lines.find(({ id }) => id === target.itemId);
  if (!line) return false;
  const ids = (choices: readonly (ModifierEntry | null)[]) =>
    choices
      .map((choice) => choice?.optionId)
      .sort()
      .join();
  return line.note === target.note && ids(chosenModifiers(line, lines, target.product)) === ids(target.current);
}

/** Whether the guests would pay less for a dish that the kitchen has. */
function takesFromSent(target: Extract<ModifierTarget, { mode: 'existing' }>, chosen: readonly ModifierEntry[]) {
  const { product, unitPriceCents, current } = target;
  const after = priceAfterChoice({ unitPriceCents, vatRateBasisPoints: 0 }, product, current, chosen);
  const pieceCents = (dishCents: number, options: readonly ModifierEntry[]) =>
    options.reduce((sum, option) => sum + option.unitPriceCents, dishCents);
  return target.isInKitchen() && pieceCents(after.unitPriceCents, chosen) < pieceCents(unitPriceCents, current);
}

const CHANGED_ELSEWHERE =
  'Un’altra cassa ha appena cambiato questo piatto: riaprilo, guarda com’è adesso e rifai la tua modifica.';
const NOT_SAVED = 'Non è stato possibile salvare i modificatori di questa riga';

export async function saveModifiers(page: RegisterPage, target: ModifierTarget, choice: ModifierChoice): Promise<void> {
  if (!page.takeAnswer()) return;
  if (target.mode === 'new') return addWithModifiers(page, target, choice);
  const { modifiers, printCorrection, note } = choice;
  const lessened = takesFromSent(target, modifiers) ? [{ name: target.lineName }] : [];
  const approval = await page.approve(approvalOf('removeFired', lessened));
  if (!approval) return;
  // Saving would drop what a colleague has just noted, and with it perhaps somebody's allergy.
  if (!isAsOpened(page, target)) return page.blocked(CHANGED_ELSEWHERE);
  const change = { itemId: target.itemId, modifiers, printCorrection: printCorrection === true };
  const ownNote = note === target.note ? undefined : note;
  const saved = page.attempt(NOT_SAVED, () =>
    withSigner(approval.signer, () => doSetOrderItemModifiers(page.db, { ...change, note: ownNote })),
  );
  if (saved) page.selection.clear();
  if (saved?.result.notice) page.blocked(saved.result.notice);
}

async function addWithModifiers(
  page: RegisterPage,
  { product, lineName, unitPriceCents, vatRateBasisPoints, line, till }: Extract<ModifierTarget, { mode: 'new' }>,
  { modifiers, note }: ModifierChoice,
): Promise<void> {
  const { db, courseItemId } = page;
  const isProtected = keyedPriceIsProtected(unitPriceCents, line.unitPriceCents);
  const approval = await page.approve(isProtected ? { gesture: 'priceChange', subject: lineName } : null);
  if (!approval) return;
  const dish = {
    orderId: page.orderId,
    productId: product.id,
    name: lineName,
    ...priceOfDish(product, modifiers, { unitPriceCents, vatRateBasisPoints }),
    quantity: line.quantity,
    till,
    modifiers,
    courseItemId,
  };
  page.attempt(NOT_SAVED, () =>
    db.transaction(() => {
      const itemId = doAddOrderItemAtPrice(db, dish, line.unitPriceCents, approval.signer);
      if (note !== null) doSetItemNote(db, itemId, note);
    }),
  );
}

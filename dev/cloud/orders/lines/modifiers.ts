import { modifierGroupsByProduct } from '../../catalogue/modifiers/groups-by-product';
import type { ModifierOptionRecord, ProductRecord } from '../../catalogue/records';
import type { CloudContext } from '../../context';
import { isLive, sumOf } from '../bill';
import { sendSheet } from '../kitchen/sheet';
import { refuseOrder } from '../order';
import type { OrderLineRecord, OrderRecord } from '../records';
import { coveringDiscounts, requireLive, requireUnpaid } from './line';
import { linesOf, modifiersOf } from './order-lines';
import { isPricedByOption, priceWithOptions, toBasisPoints } from './sold-product';

/** The options that a guest has chosen for a dish, each as often as it was chosen. */
function chosenOptions({ state }: CloudContext, product: ProductRecord, optionIds: readonly string[]) {
  const groups = modifierGroupsByProduct(state, product.businessId)(product.id);
  const chosen = optionIds.map((optionId) => {
    const isChosen = ({ id }: ModifierOptionRecord) => id === optionId;
    const group = groups.find(({ options }) => options.some(isChosen));
    if (group) return { group, option: group.options.find(isChosen)! };
    const exists = [...state.modifierGroups].some(({ options }) => options.some(isChosen));
    throw refuseOrder(exists ? 'modifier_option_not_owned' : 'invalid_modifier_option');
  });
  for (const group of groups) {
    const count = chosen.filter((choice) => choice.group === group).length;
    if (count < group.minSelect || count > (group.maxSelect ?? Infinity)) {
      throw refuseOrder('invalid_modifier_selection');
    }
  }
  return chosen.map(({ option }) => option);
}

/** Puts the chosen options under a dish, in place of those it had. */
export function putModifiers(
  context: CloudContext,
  order: OrderRecord,
  line: OrderLineRecord,
  optionIds: readonly string[],
): void {
  const { state, clock } = context;
  const product = state.products.get(line.productId)!;
  const options = chosenOptions(context, product, optionIds);
  const replaced = modifiersOf(linesOf(state, order.id), line).filter(isLive);
  const dish = state.orderLines.put({ ...line, ...priceWithOptions(context, order, product, replaced, options) });
  const before = sumOf(replaced.map(({ unitPriceCents }) => unitPriceCents));
  const after = sumOf(options.map(({ price }) => price.priceCents));
  if (dish.unitPriceCents + after < 0 && after < before) throw refuseOrder('modifier_line_below_zero');

  const isPriced = isPricedByOption(context, order, product, options);
  for (const modifier of replaced) state.orderLines.put({ ...modifier, status: 'deleted' });
  for (const [sortOrder, { productId, name, price }] of options.entries()) {
    state.orderLines.put({
      ...dish,
      id: clock.newId(),
      parentOrderItemId: dish.id,
      productId,
      name,
      note: null,
      unitPriceCents: price.priceCents,
      vatBasisPoints: isPriced ? toBasisPoints(price.vatRate) : dish.vatBasisPoints,
      sortOrder,
    });
  }
}

interface SetOrderItemModifiers {
  modifierOptionIds: string[];
  printCorrection: boolean;
  note?: string | null;
  printedByTerminal?: boolean | null;
}

export function setModifiers(
  context: CloudContext,
  order: OrderRecord,
  line: OrderLineRecord,
  { modifierOptionIds, note, printCorrection, printedByTerminal }: SetOrderItemModifiers,
): void {
  const { state } = context;
  requireLive(line);
  if (line.parentOrderItemId) throw refuseOrder('item_is_a_modifier');
  if (!line.productId) throw refuseOrder('item_has_no_product');
  requireUnpaid(state, line);
  const dish = note === undefined ? line : state.orderLines.put({ ...line, note });
  coveringDiscounts(state, order.id, () => putModifiers(context, order, dish, modifierOptionIds));
  if (printCorrection && !printedByTerminal && line.status !== 'new') {
    sendSheet(context, order, { kind: 'correction', at: context.nextInstant(), dishes: [dish] });
  }
}

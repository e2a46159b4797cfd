import { type AnswerOf, listOf, number, numberOrNull, orNull, text, textOrNull, value } from '../../fields-of';
import type { ModifierGroupKind, ModifierOptionRole, ProductType, SalesChannel } from '../../schema-enums';
import { operation } from '../../operation';

/** VAT is included, and its rate a whole percent. */
const PRICE = { priceCents: number, vatRate: number };

const MODIFIER_GROUP = {
  id: text,
  name: text,
  kind: value<ModifierGroupKind>(),
  minSelect: number,
  /** Null when any number may be chosen. */
  maxSelect: numberOrNull,
  /** Whether an option's price adds to the product's or stands in its place. */
  pricingMode: value<'add' | 'replace'>(),
  options: listOf({
    id: text,
    productId: textOrNull,
    name: text,
    role: value<ModifierOptionRole | null>(),
    price: PRICE,
  }),
};
export interface ServerModifierGroup extends AnswerOf<typeof MODIFIER_GROUP> {}

const NAMED = { id: text, name: text, slug: text };

const PRODUCT = {
  ...NAMED,
  plu: textOrNull,
  type: value<ProductType>(),
  /** Null when the product has no price on this channel. */
  price: orNull(PRICE),
  /** Given when the operator types the price at the till. */
  askPrice: orNull({ vatRate: number }),
  modifierGroups: listOf(MODIFIER_GROUP),
};
export interface ServerProduct extends AnswerOf<typeof PRODUCT> {}

const SUB_CATEGORY = { ...NAMED, products: listOf(PRODUCT) };
export interface ServerSubCategory extends AnswerOf<typeof SUB_CATEGORY> {}

const CATEGORY = { ...SUB_CATEGORY, subCategories: listOf(SUB_CATEGORY) };
export interface ServerCategory extends AnswerOf<typeof CATEGORY> {}

export const CHANNEL_MENU = {
  // Categories without products come too: one created at the till must arrive before anything can be put in it.
  $: 'locationId: $locationId, channel: $channel, audience: pos, includeEmptyCategories: true',
  channel: value<SalesChannel>(),
  cover: orNull({ id: text, name: text, price: PRICE }),
  menus: listOf({ ...NAMED, categories: listOf(CATEGORY) }),
};
export interface ServerChannelMenu extends AnswerOf<typeof CHANNEL_MENU> {}

export const PosChannelMenuDocument = operation<{ locationId: string; channel: SalesChannel }>(
  'query PosChannelMenu($locationId: ID!, $channel: SalesChannel!)',
)({ menu: CHANNEL_MENU });

import type { ModifierGroupKind, ModifierOptionRole, ProductType, SalesChannel } from '../../schema-enums';
import type { Selection } from '../../fields-of';
import { operation } from '../../operation';

/** VAT is included, and its rate a whole percent. */
export interface ServerPrice {
  priceCents: number;
  vatRate: number;
}

export interface ServerModifierOption {
  id: string;
  productId: string | null;
  name: string;
  role: ModifierOptionRole | null;
  price: ServerPrice;
}

export interface ServerModifierGroup {
  id: string;
  name: string;
  kind: ModifierGroupKind;
  minSelect: number;
  /** Null when any number may be chosen. */
  maxSelect: number | null;
  /** Whether an option's price adds to the product's or stands in its place. */
  pricingMode: 'add' | 'replace';
  options: ServerModifierOption[];
}

export interface ServerProduct {
  id: string;
  name: string;
  slug: string;
  plu: string | null;
  type: ProductType;
  /** Null when the product has no price on this channel. */
  price: ServerPrice | null;
  /** Given when the operator types the price at the till. */
  askPrice: { vatRate: number } | null;
  modifierGroups: ServerModifierGroup[];
}

export interface ServerSubCategory {
  id: string;
  name: string;
  slug: string;
  products: ServerProduct[];
}

export interface ServerCategory extends ServerSubCategory {
  subCategories: ServerSubCategory[];
}

export interface ServerMenu {
  id: string;
  name: string;
  slug: string;
  categories: ServerCategory[];
}

export interface ServerChannelMenu {
  channel: SalesChannel;
  cover: { id: string; name: string; price: ServerPrice } | null;
  menus: ServerMenu[];
}

const PRICE: Selection<ServerPrice> = { priceCents: true, vatRate: true };
const NAMED = { id: true, name: true, slug: true } as const;
const SUB_CATEGORY: Selection<ServerSubCategory> = {
  ...NAMED,
  products: {
    ...NAMED,
    plu: true,
    type: true,
    price: PRICE,
    askPrice: { vatRate: true },
    modifierGroups: {
      id: true,
      name: true,
      kind: true,
      minSelect: true,
      maxSelect: true,
      pricingMode: true,
      options: { id: true, productId: true, name: true, role: true, price: PRICE },
    },
  },
};
export const CHANNEL_MENU: Selection<ServerChannelMenu> = {
  // Categories without products come too: one created at the till must arrive before anything can be put in it.
  $: 'locationId: $locationId, channel: $channel, audience: pos, includeEmptyCategories: true',
  channel: true,
  cover: { id: true, name: true, price: PRICE },
  menus: { ...NAMED, categories: { ...SUB_CATEGORY, subCategories: SUB_CATEGORY } },
};

export interface ChannelMenuAnswer {
  menu: ServerChannelMenu;
}

export const PosChannelMenuDocument = operation<ChannelMenuAnswer, { locationId: string; channel: SalesChannel }>(
  'query PosChannelMenu($locationId: ID!, $channel: SalesChannel!)',
  { menu: CHANNEL_MENU },
);

/*
 * Describes the look of a register and fills in what a business left open. The constant lists
 * exist at runtime and also give the union types, so a value added to a list widens its type, and
 * a full record keyed by that type stops compiling until it has an entry for it.
 */
import type { RegisterButtonGroup } from './buttons';

export const REGISTER_TEXT_SIZES = ['S', 'M', 'L', 'XL'] as const;
export type RegisterTextSize = (typeof REGISTER_TEXT_SIZES)[number];
export const REGISTER_TEXT_SCALE: Readonly<Record<RegisterTextSize, number>> = { S: 0.875, M: 1, L: 1.25, XL: 1.5 };

export const REGISTER_TEXT_ZONES = [
  'categories',
  'products',
  'productPrices',
  'orderLines',
  'actionButtons',
  'toolbar',
] as const;
export type RegisterTextZone = (typeof REGISTER_TEXT_ZONES)[number];

export const REGISTER_BUTTON_STYLES = ['filled', 'soft', 'line'] as const;
export type RegisterButtonStyle = (typeof REGISTER_BUTTON_STYLES)[number];

export const REGISTER_TILE_GROUPS = ['products', 'categories'] as const;
export type RegisterTileGroup = (typeof REGISTER_TILE_GROUPS)[number];
export const REGISTER_TILE_STYLE_DEFAULTS: Readonly<Record<RegisterTileGroup, RegisterButtonStyle>> = {
  products: 'line',
  categories: 'soft',
};

/** The look a business gave its register; each of the three records holds at least one value. */
export interface RegisterAppearance {
  textSize?: { [zone in RegisterTextZone | 'general']?: RegisterTextSize };
  buttonStyle?: { [group in RegisterButtonGroup]?: RegisterButtonStyle };
  tileStyle?: { [group in RegisterTileGroup]?: RegisterButtonStyle };
}

export function registerTextSize(appearance: RegisterAppearance | undefined, zone: RegisterTextZone): RegisterTextSize {
  const sizes = appearance?.textSize ?? {};
  // Prices follow the products before the general size: with products L and general S they are L,
  // while the categories are S.
  const inherited = zone === 'productPrices' ? sizes.products : undefined;
  return sizes[zone] ?? inherited ?? sizes.general ?? 'M';
}

/**
 * The fallback depends on the group: without a choice, products are "line" and categories "soft".
 */
export const registerTileStyle = (
  appearance: RegisterAppearance | undefined,
  group: RegisterTileGroup,
): RegisterButtonStyle => appearance?.tileStyle?.[group] ?? REGISTER_TILE_STYLE_DEFAULTS[group];

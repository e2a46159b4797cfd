import type { CatalogModifierGroup, CatalogModifierOption } from '../../store/catalogue/records';

export const option = (
  name: string,
  priceCents = 0,
  role: CatalogModifierOption['role'] = null,
): CatalogModifierOption => ({
  id: name,
  productId: `product of ${name}`,
  name,
  priceCents,
  vatRatePercent: 10,
  role,
});

export const group = (
  name: string,
  options: CatalogModifierOption[],
  given: Partial<CatalogModifierGroup> = {},
): CatalogModifierGroup => ({
  id: name,
  name,
  kind: 'standard',
  minSelect: 0,
  maxSelect: null,
  pricingMode: 'add',
  options,
  ...given,
});

export const ingredient = (name: string, options: CatalogModifierOption[], maxSelect: number | null = null) =>
  group(
    name,
    options.map((option) => ({ ...option, productId: name })),
    { kind: 'ingredient', maxSelect },
  );

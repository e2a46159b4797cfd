import type { CatalogCategory, CatalogProduct } from '../../../store/catalogue/records';
import type { ModifierGroupDraft } from '../modifiers/draft/modifier-group-draft';

export interface ProductEditTarget {
  kind: 'product-edit';
  /** As the order's channel sells it. */
  product: CatalogProduct;
  categoryId: string;
  categoryName: string;
  /** False for one that was found while a new product was typed in, and that the category may not list yet. */
  linkedHere?: false;
}

export interface ProductCreateTarget {
  kind: 'product-create';
  categoryId: string;
  categoryName: string;
}

export interface CategoryEditTarget {
  kind: 'category-edit';
  category: CatalogCategory;
  menuId: string;
  menuName: string;
}

export interface CategoryCreateTarget {
  kind: 'category-create';
  menuId: string;
}

export interface ModifierGroupTarget {
  kind: 'modifier-group';
  draft: ModifierGroupDraft;
}

export type MenuItemTarget = ProductEditTarget | ProductCreateTarget | CategoryEditTarget | CategoryCreateTarget;

/** What is being changed on the menu. */
export type CatalogEditTarget = MenuItemTarget | ModifierGroupTarget;

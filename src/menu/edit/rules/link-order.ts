import type { MenuCategoryLink } from '../../../api/operations/menu/menu-edit';

export const sameOrder = (a: readonly string[], b: readonly string[]): boolean =>
  a.length === b.length && a.every((id, index) => id === b[index]);

/** The ids of the links that are kept, in their order. */
export const linkOrder = <Link>(
  links: readonly Link[],
  keep: (link: Link) => boolean,
  orderOf: (link: Link) => number,
  idOf: (link: Link) => string,
): string[] =>
  links
    .filter(keep)
    .sort((a, b) => orderOf(a) - orderOf(b))
    .map(idOf);

/** What only the cloud knows of stays where it is; the others fill the places that they had, as they were wanted. */
export function mergeReorder(current: readonly string[], wanted: readonly string[]): string[] {
  const known = new Set(current);
  const moved = wanted.filter((id) => known.has(id));
  const movedIds = new Set(moved);
  let next = 0;
  return current.map((id) => (movedIds.has(id) ? moved[next++]! : id));
}

export const nextMenuCategorySortOrder = (links: readonly MenuCategoryLink[], menuId: string): number =>
  links.reduce((next, link) => (link.menuId === menuId ? Math.max(next, link.sortOrder + 1) : next), 0);

/** Somebody else was quicker. */
export const isLinkAlreadyGone = (error: unknown): boolean =>
  error instanceof Error && /^(category_product|menu_category) not found/.test(error.message);

const NEVER_IN_A_CATEGORY: readonly string[] = ['cover', 'course_marker'];

export const canLinkToCategory = (product: {
  sellable: boolean;
  type: string;
  archivedAt?: Date | string | null;
}): boolean => product.sellable && !NEVER_IN_A_CATEGORY.includes(product.type) && product.archivedAt == null;

export const nextPositionInCategory = (
  links: readonly { categoryId: string; position: number }[],
  categoryId: string,
) => links.reduce((next, link) => (link.categoryId === categoryId ? Math.max(next, link.position + 1) : next), 0);

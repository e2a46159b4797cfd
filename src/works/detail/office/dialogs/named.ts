/** Those whose name holds what was searched. */
export function named<Item extends { name: string }>(items: readonly Item[], search: string): readonly Item[] {
  const wanted = search.trim().toLowerCase();
  return items.filter(({ name }) => name.toLowerCase().includes(wanted));
}

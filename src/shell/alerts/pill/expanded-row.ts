/** An alert that is alone is open, and stays so when another one comes up: somebody may be answering in it. */
export const expandedRow = (entries: readonly { id: string }[], last: string | null): string | null =>
  entries.length === 1 ? entries[0]!.id : last;

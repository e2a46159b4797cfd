import type { AlertEntry } from '../../../ui/alerts/alert-entry';

/** An alert that is alone is open, and stays so when another one comes up: somebody may be answering in it. */
export const expandedRow = (entries: readonly Pick<AlertEntry, 'id'>[], last: string | null): string | null =>
  entries.length === 1 ? entries[0]!.id : last;

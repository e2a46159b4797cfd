export const SPLIT_PART_COUNTS = [2, 3, 4, 5] as const;

/** T4A, T4B and so on; after Z come AA and AB, as in the columns of a sheet. */
export const proposeSplitNames = (tableName: string, count: number) =>
  Array.from({ length: count }, (_, part) => tableName + letters(part));

const letters = (index: number): string =>
  (index < 26 ? '' : letters(Math.floor(index / 26) - 1)) + String.fromCharCode(65 + (index % 26));

/** Null while a name is missing or stands twice. */
export function splitNamesToSubmit(names: readonly string[]): string[] | null {
  const trimmed = names.map((name) => name.trim());
  const distinct = new Set(trimmed);
  return trimmed.length < 2 || distinct.size < trimmed.length || distinct.has('') ? null : trimmed;
}

/** "A, B e C" */
export const joinNames = (names: readonly string[], conjunction: string) =>
  names.length < 2 ? names.join('') : `${names.slice(0, -1).join(', ')} ${conjunction} ${names.at(-1)}`;

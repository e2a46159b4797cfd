import type { QuoteGroup, QuoteLine } from './quote';

type OfferedLine = Pick<QuoteLine, 'id' | 'kind' | 'groupId'>;

export type QuoteSelectionProblem =
  | { code: 'unknown_line'; lineId: string }
  | { code: 'select_more_than_one' | 'group_required'; groupId: string };

/** Notes and sections are there to be read. */
const isItem = ({ kind }: Pick<QuoteLine, 'kind'>) => kind === 'item';

/** What keeps the customer's choice from being complete. */
export function validateSelection(
  groups: readonly QuoteGroup[],
  lines: readonly OfferedLine[],
  selectedIds: readonly string[],
): QuoteSelectionProblem[] {
  const items = new Map(lines.filter(isItem).map((item) => [item.id, item]));
  const problems: QuoteSelectionProblem[] = [];
  const chosenPerGroup = new Map<string | null, number>();
  for (const lineId of new Set(selectedIds)) {
    const item = items.get(lineId);
    if (item) chosenPerGroup.set(item.groupId, (chosenPerGroup.get(item.groupId) ?? 0) + 1);
    else problems.push({ code: 'unknown_line', lineId });
  }
  for (const { id: groupId, selection, required } of groups) {
    const chosen = chosenPerGroup.get(groupId) ?? 0;
    if (selection === 'select' && chosen > 1) problems.push({ code: 'select_more_than_one', groupId });
    if (required && chosen === 0) problems.push({ code: 'group_required', groupId });
  }
  return problems;
}

/** What a quote proposes before the customer has chosen. */
export function defaultSelection(
  groups: readonly QuoteGroup[],
  lines: readonly (OfferedLine & Pick<QuoteLine, 'defaultSelected'>)[],
): string[] {
  const items = lines.filter(isItem);
  const proposed = new Set(items.filter(({ groupId }) => groupId === null));
  for (const { id, selection, required } of groups) {
    const choices = items.filter(({ groupId }) => groupId === id);
    const defaults = choices.filter(({ defaultSelected }) => defaultSelected);
    if (defaults.length === 0 && required) defaults.push(...choices.slice(0, 1));
    for (const item of selection === 'select' ? defaults.slice(0, 1) : defaults) proposed.add(item);
  }
  return items.filter((item) => proposed.has(item)).map(({ id }) => id);
}

/** The items that the quote comes to with this choice. */
export const chosenLines = <Line extends OfferedLine>(lines: readonly Line[], selectedIds: readonly string[]): Line[] =>
  lines.filter((line) => isItem(line) && (line.groupId === null || selectedIds.includes(line.id)));

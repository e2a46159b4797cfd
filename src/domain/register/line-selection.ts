/** A course divides the whole order, not one line of it. */
export const courseButtonDisabled = (selectedLines: number) => selectedLines === 1;

export const lineButtonDisabled = (selectedLines: number) => selectedLines !== 1;

/** Selecting a line brings the keypad forward: it is what acts on lines. */
export const tabAfterSelection = <Tab extends string>(tab: Tab, selectedLineIds: readonly string[]): Tab | 'keypad' =>
  selectedLineIds.length > 0 ? 'keypad' : tab;

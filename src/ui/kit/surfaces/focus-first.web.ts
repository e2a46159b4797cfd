// A field would call up the keyboard of a phone.
const buttonIn = (place: unknown) =>
  (place as HTMLElement | null)?.querySelector<HTMLElement>('[tabindex="0"]:not(input, textarea)');

export const focusButton = (place: unknown): void => buttonIn(place)?.focus({ preventScroll: true });

/** The button that was pressed has gone with what it led on from: the keyboard goes on at the first one of what came instead. */
export function focusFirst(place: unknown): void {
  const button = buttonIn(place);
  if (button && document.activeElement?.contains(button)) button.focus({ preventScroll: true });
}

export const focusWindowOf = (place: unknown): void =>
  focusFirst((place as HTMLElement | null)?.closest('[role=dialog]') ?? null);

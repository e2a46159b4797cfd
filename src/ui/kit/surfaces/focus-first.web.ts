/** The button that was pressed has gone with what it led on from: the keyboard goes on at the first one of what came instead. */
export function focusFirst(place: unknown): void {
  // A field would call up the keyboard of a phone.
  const button = (place as HTMLElement | null)?.querySelector<HTMLElement>('[tabindex="0"]:not(input, textarea)');
  if (button && document.activeElement?.contains(button)) button.focus({ preventScroll: true });
}

export const focusWindowOf = (place: unknown): void =>
  focusFirst((place as HTMLElement | null)?.closest('[role=dialog]') ?? null);

/** The customer who was picked has gone with the search, and the keyboard goes on with the chosen one. */
export function focusChosen(place: unknown): void {
  const button = (place as HTMLElement | null)?.querySelector<HTMLElement>('[tabindex="0"]');
  if (button && document.activeElement?.contains(button)) button.focus({ preventScroll: true });
}

/** The button that led on has gone with its stage, and the keyboard goes on at the top of the next one. */
export function focusStage(body: unknown): void {
  const dialog = (body as HTMLElement | null)?.closest('[role=dialog]');
  if (!dialog || !document.activeElement?.contains(dialog)) return;
  dialog.querySelector<HTMLElement>('input, [tabindex="0"]')?.focus({ preventScroll: true });
}

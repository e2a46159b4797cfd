const LONGEST_TRAIL = 10;

/** The buttons where the keyboard has been, the latest first. A field would call up the keyboard of a phone. */
let trail: HTMLElement[] = [];

export function noteFocus({ target }: { target: unknown }): void {
  const here = target as HTMLElement;
  if (here.matches('input, textarea')) return;
  trail = [here, ...trail.filter((element) => element !== here)].slice(0, LONGEST_TRAIL);
}

/**
 * For a window that has closed: the keyboard goes on where it was before. The button that opened the window may have gone
 * too, such as one of a menu; then it is the one that opened the menu. `from` is what closes but stays in the page.
 */
export function returnFocus(from?: unknown): void {
  const left = from as HTMLElement | null | undefined;
  for (const element of trail) {
    const here = document.activeElement;
    if (here !== document.body && !left?.contains(here)) return;
    if (!left?.contains(element)) element.focus({ preventScroll: true });
  }
}

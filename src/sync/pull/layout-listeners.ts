/** What a screen did with the register layout that a manual sync brought. */
export type LayoutOutcome = 'applied' | 'deferred' | 'unchanged';

export const LAYOUT_DEFERRED_NOTE = 'Il layout nuovo della cassa arriva al prossimo ordine.';

const listeners = new Set<() => LayoutOutcome>();

/** For the screens that show a register layout: called when there may be a new one. */
export function onManualSync(listener: () => LayoutOutcome): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Null when nobody shows a layout. */
export function announceManualSync(): LayoutOutcome | null {
  const outcomes = [...listeners].map((listener) => listener());
  if (outcomes.length === 0) return null;
  return (['deferred', 'applied'] as const).find((outcome) => outcomes.includes(outcome)) ?? 'unchanged';
}

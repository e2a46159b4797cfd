import { useState } from 'react';
import type { CatalogEditTarget } from './edit-target';

/** Tells one target from the next, though both may be of the same product. */
export function useIdOf(target: CatalogEditTarget | null): number {
  const [shown, setShown] = useState({ target, id: 0 });
  if (shown.target === target) return shown.id;
  setShown({ target, id: shown.id + 1 });
  return shown.id + 1;
}

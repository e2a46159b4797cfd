const listeners = new Set<() => void>();

/** Calls the listener whenever screens should read the catalogue again. Answers how to stop it. */
export function subscribeCatalogVersion(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function bumpCatalogVersion(): void {
  // A listener may add or remove others: this call reaches those that were there.
  [...listeners].forEach((listener) => listener());
}

export const catalogVersionListenerCount = () => listeners.size;

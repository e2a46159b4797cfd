/** Told the work whose copy on this device has changed; null when it may be any of them. */
export type FieldWorkListener = (workId: string | null) => void;

const listeners = new Set<FieldWorkListener>();

/** To be called once the transaction that changed the copy has committed. */
export function noteFieldWorkChanged(workId: string | null): void {
  for (const listener of listeners) {
    try {
      listener(workId);
    } catch {
      // One screen that can't draw keeps no other from doing so.
    }
  }
}

export function subscribeFieldWork(listener: FieldWorkListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

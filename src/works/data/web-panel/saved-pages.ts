/** Told the path of a page of the back office that saved something. */
type Listener = (path: string) => void;

const listeners = new Set<Listener>();

export function noteWebPanelSaved(path: string): void {
  for (const listener of listeners) {
    try {
      listener(path);
    } catch {
      // What one page makes of it is no other one's concern.
    }
  }
}

export function subscribeWebPanelSaved(listener: Listener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

import { foreground } from './index';

/** Calls the listener each time the app comes back in front; answers how to stop. */
export function subscribeToForeground(listener: () => void): () => void {
  return foreground.onChange((active) => {
    if (active) listener();
  });
}

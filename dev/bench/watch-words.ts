declare global {
  interface Window {
    /** When the words stand on the screen, in milliseconds since the page was asked for. */
    drawn: (words: string, times?: number) => Promise<number>;
    /** How long after the next tap they stand there once more than before. */
    drawnAfterTap: (words: string) => Promise<number>;
  }
}

/** Runs in a page before its own code, so it can hold on to nothing outside itself. */
export function watchWords(): void {
  const count = (words: string) => {
    const found = document.evaluate(`//*[text()="${words}"]`, document, null, XPathResult.ORDERED_NODE_SNAPSHOT_TYPE);
    const elements = Array.from({ length: found.snapshotLength }, (_, at) => found.snapshotItem(at) as Element);
    return elements.filter((element) => element.checkVisibility()).length;
  };
  window.drawn = (words, times = 1) =>
    new Promise((resolve) => {
      const look = () => {
        if (count(words) < times) return void requestAnimationFrame(look);
        // As soon as anything can run after the frame, the picture is on the screen.
        void scheduler.postTask(() => resolve(performance.now()), { priority: 'user-blocking' });
      };
      requestAnimationFrame(look);
    });
  window.drawnAfterTap = (words) =>
    new Promise((resolve) => {
      const before = count(words);
      const whenTapped = ({ timeStamp }: Event) => {
        void window.drawn(words, before + 1).then((drawnAt) => resolve(drawnAt - timeStamp));
      };
      addEventListener('click', whenTapped, { capture: true, once: true });
    });
}

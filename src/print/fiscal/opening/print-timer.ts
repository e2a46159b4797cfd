export const PRINT_SAMPLE_SIZE = 20;
/** Until a document has been timed. */
export const DEFAULT_PRINT_MS = 6000;

/** How long a document takes, by the last ones. */
export function createPrintTimer(size = PRINT_SAMPLE_SIZE) {
  let samples: number[] = [];
  return {
    note(ms: number): void {
      samples = [...samples, ms].slice(-size);
    },
    average: () =>
      samples.length === 0 ? DEFAULT_PRINT_MS : samples.reduce((sum, ms) => sum + ms, 0) / samples.length,
  };
}

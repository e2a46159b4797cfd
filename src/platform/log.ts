/** The app's one logger. A message is Italian and begins with its area and a colon; ids, amounts and errors follow it. */
export const log = {
  debug: (..._values: unknown[]): void => {},
  info: (...values: unknown[]): void => console.info('[pos][info]', ...values),
  warn: (...values: unknown[]): void => console.warn('[pos][warn]', ...values),
  error: (...values: unknown[]): void => console.error('[pos][error]', ...values),
};

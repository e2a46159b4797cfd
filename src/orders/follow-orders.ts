import { subscribeCatalogVersion } from '../store/catalogue/catalogue-version';
import { subscribeOrdersTouched } from '../sync/outbox/orders-touched';

const REFRESH_MS = 30_000;
/** At rush hour orders change several times a second, and a long list takes a moment to read. */
const CHANGES_SETTLE_MS = 200;

/** Has a list read again whenever something on it may have changed, until the function that it answers is called. */
export function followOrders(readAgain: () => void, onTick?: () => void): () => void {
  let soon: ReturnType<typeof setTimeout> | undefined;
  const readSoon = () => {
    soon ??= setTimeout(() => {
      soon = undefined;
      readAgain();
    }, CHANGES_SETTLE_MS);
  };
  const stops = [subscribeOrdersTouched(readSoon), subscribeCatalogVersion(readSoon)];
  const regularly = setInterval(() => {
    readSoon();
    onTick?.();
  }, REFRESH_MS);
  return () => {
    for (const stop of stops) stop();
    clearInterval(regularly);
    clearTimeout(soon);
  };
}

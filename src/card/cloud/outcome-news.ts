import { isRecord, parseJson } from '../../domain/json';
import { filledText } from '../../domain/json-shape';

/** Who waits for news of a charge, by the charge's id. */
const waiting = new Map<string, Set<() => void>>();

/** Waits until the cloud says that it knows more of the charge, but no longer than `ms`. */
export const waitCloudOutcome = (clientRequestId: string, ms: number): Promise<void> =>
  new Promise((resolve) => {
    const waiters = waiting.get(clientRequestId) ?? new Set();
    waiting.set(clientRequestId, waiters);
    const wake = () => {
      clearTimeout(timer);
      waiters.delete(wake);
      if (waiters.size === 0) waiting.delete(clientRequestId);
      resolve();
    };
    const timer = setTimeout(wake, ms);
    waiters.add(wake);
  });

/** The charge that a message of the "card-outcomes" topic is about, or its text. */
export function chargeIdIn(message: unknown): string | null {
  const news = typeof message === 'string' ? parseJson(message) : message;
  return isRecord(news) ? filledText(news.clientRequestId) : null;
}

/** It only wakes: how the charge stands is always asked. */
export function publishCloudOutcome(message: unknown): void {
  for (const wake of Array.from(waiting.get(chargeIdIn(message) ?? '') ?? [])) wake();
}

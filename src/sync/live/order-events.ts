import { TableUpdatedDocument, type ServerTableChange } from '../../api/operations/orders/floor';
import { OrderUpdatedDocument } from '../../api/operations/orders/orders';
import { getGraphqlWsClient, subscribeGraphql } from '../../api/subscribe-graphql';
import { log } from '../../platform/log';
import { houseInstant } from '../../store/server-clock';
import type { OrderSnapshot } from '../snapshots/order-snapshot';
import { toSnapshot } from '../snapshots/to-snapshot';

/** What the cloud tells of a location by itself. */
export type OrderEvent =
  | { kind: 'order'; order: OrderSnapshot }
  | { kind: 'table'; table: ServerTableChange }
  /** Nobody says again what was said while the line was down. */
  | { kind: 'reconnected' };

/** A session goes on for days, and whoever is at work by then may be allowed to listen. */
export const LISTEN_AGAIN_MS = 300_000;

export function subscribeOrderEvents(locationId: string, onEvent: (event: OrderEvent) => void): () => void {
  let nextTry: ReturnType<typeof setTimeout> | undefined;
  let isOver = false;
  const tryLater = () => {
    // The cloud may still turn away a connection that nobody waits for any more.
    if (!isOver) nextTry ??= setTimeout(listenAgain, LISTEN_AGAIN_MS);
  };
  const listen = () => listenUntilRefused(locationId, onEvent, tryLater);
  let stop = listen();

  function listenAgain(): void {
    nextTry = undefined;
    stop();
    stop = listen();
    onEvent({ kind: 'reconnected' });
  }

  return () => {
    isOver = true;
    clearTimeout(nextTry);
    stop();
  };
}

/** A lost line comes back by itself. What the cloud refuses, or breaks off for a fault of its own, has ended. */
function listenUntilRefused(
  locationId: string,
  onEvent: (event: OrderEvent) => void,
  onRefused: () => void,
): () => void {
  const warning = (text: string) => (error: Error) => {
    log.warn(text, error.message);
    onRefused();
  };
  const stops = [
    subscribeGraphql(
      TableUpdatedDocument,
      { locationId },
      {
        onNext: ({ tableUpdated: table }) => onEvent({ kind: 'table', table }),
        onError: warning('eventi: la sottoscrizione dei tavoli si è fermata'),
      },
    ),
    getGraphqlWsClient().on('connected', (_socket, _payload, wasLost) => {
      if (wasLost) onEvent({ kind: 'reconnected' });
    }),
    subscribeGraphql(
      OrderUpdatedDocument,
      { locationId },
      {
        onNext: ({ orderUpdated }) => onEvent({ kind: 'order', order: toSnapshot(orderUpdated, houseInstant()) }),
        onError: warning('eventi: la sottoscrizione degli ordini si è fermata'),
      },
    ),
  ];
  return () => {
    for (const stop of stops) stop();
  };
}

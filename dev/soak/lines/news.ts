import { subscribe } from 'graphql';
import { operationText } from '../../../src/api/operation-text';
import { OrderUpdatedDocument, type ServerOrder } from '../../../src/api/operations/orders/orders';
import type { OrderEvent } from '../../../src/sync/live/order-events';
import { toSnapshot } from '../../../src/sync/snapshots/to-snapshot';
import { signedBy } from '../../cloud/ask-as';
import type { Cloud } from '../../cloud/cloud';
import type { Dice } from '../clockwork/dice';
import { HOUSE } from '../people/menu';
import type { Device } from '../roaming';
import type { RunningApp } from '../till';
import { HOUSE_CLOCK, SECOND, type Actor, type Timeline } from '../clockwork/timeline';

/** A device as the cloud's news find it. */
interface Hearing extends Pick<Device, 'faults' | 'userId'> {
  app(): (Actor & { news: Pick<RunningApp['news'], 'push'> }) | null;
}

/**
 * Tells a device what the cloud tells by itself. What is said while the line is down is lost, and the device hears of that.
 * Answers how to stop.
 */
export function carryNews(
  timeline: Timeline,
  cloud: Cloud,
  device: Hearing,
  dice: Dice,
  isLost = (query: string) => device.faults.of(query) !== null,
): () => void {
  const query = operationText(OrderUpdatedDocument);
  let isCut = false;
  let isOver = false;
  let lastArrival = 0;

  function tell(eventNow: () => OrderEvent): void {
    const app = device.app();
    if (!app) return;
    // Nothing overtakes on one connection.
    lastArrival = Math.max(lastArrival, timeline.now() + dice.between(5, 400));
    timeline.after(lastArrival - timeline.now(), app, () => app.news.push(eventNow()));
  }

  async function listen(): Promise<void> {
    const headers = signedBy(device.userId, timeline.now());
    const asked = cloud.subscription({ headers, query, variables: { locationId: HOUSE } });
    const news = (await subscribe(asked as never)) as AsyncIterable<{ data: { orderUpdated: ServerOrder } }>;
    for await (const { data } of news) {
      if (isOver) return;
      if (isCut) continue;
      isCut = isLost(query);
      if (isCut) {
        timeline.after(dice.upTo(120) * SECOND, HOUSE_CLOCK, () => {
          isCut = false;
          tell(() => ({ kind: 'reconnected' }));
        });
      } else {
        tell(() => ({ kind: 'order', order: toSnapshot(data.orderUpdated, new Date().toISOString()) }));
      }
    }
  }
  void listen();
  return () => void (isOver = true);
}

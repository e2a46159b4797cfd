import { subscribe } from 'graphql';
import { operationText } from '../../src/api/operation-text';
import { OrderUpdatedDocument, type ServerOrder } from '../../src/api/operations/orders/orders';
import type { OrderEvent } from '../../src/sync/live/order-events';
import { toSnapshot } from '../../src/sync/snapshots/to-snapshot';
import { signedBy } from '../cloud/ask-as';
import type { Cloud } from '../cloud/cloud';
import type { Dice } from './dice';
import { unlessItDies } from './mortal-db';
import { HOUSE } from './people/menu';
import type { Till } from './till';
import { HOUSE_CLOCK, SECOND, type Timeline } from './timeline';

/** Tells a till what the cloud tells by itself. What is said while the line is down is lost, and the till hears of that. */
export async function carryNews(timeline: Timeline, cloud: Cloud, till: Till, dice: Dice): Promise<void> {
  const query = operationText(OrderUpdatedDocument);
  const headers = signedBy(till.userId, timeline.now());
  const asked = cloud.subscription({ headers, query, variables: { locationId: HOUSE } });
  const news = (await subscribe(asked as never)) as AsyncIterable<{ data: { orderUpdated: ServerOrder } }>;
  let isCut = false;
  let lastArrival = 0;

  function tell(eventNow: () => OrderEvent): void {
    const app = till.app();
    if (!app) return;
    // Nothing overtakes on one connection.
    lastArrival = Math.max(lastArrival, timeline.now() + dice.between(5, 400));
    timeline.after(lastArrival - timeline.now(), app, () => unlessItDies(() => app.news.push(eventNow())));
  }

  for await (const { data } of news) {
    if (isCut) continue;
    isCut = till.faults.of(query) !== null;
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

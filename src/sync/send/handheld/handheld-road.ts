import type { LocalDb } from '../../../store/local-db';
import { clearDivergence } from '../../../store/orders/divergence';
import type { SyncRoad } from '../../engine/sync-engine';
import { readServerSnapshot } from '../../snapshots/server-snapshots';
import { takenByMother } from '../../snapshots/taken-by-mother';
import type { QueuedCommand } from '../../outbox/queue/queued-command';
import { HANDHELD_SERVER_TIMEOUT_MS, type CommandSender } from '../command-sender';
import { sendOne } from '../send-one';
import { emptyTally, type SendOutcome } from '../send-outcome';
import { forward } from './forward';
import type { HandheldLink } from './forwarded-command';
import { routeFor } from './route-for';
import { tellOfLines } from './tell-of-lines';
import type { ProductPrice } from './to-forwarded';

interface Handheld {
  link: HandheldLink;
  /** Who is at work; "" while nobody is. */
  actorUserId(): string;
  productPrice: ProductPrice;
}

/** The way of a handheld's commands: what the mother till can do goes to her while she is near, the rest to the cloud. */
export function handheldRoad({ link, actorUserId, productPrice }: Handheld): SyncRoad {
  return async (sender, db, heads) => {
    const atWork = actorUserId();
    const toServer = { ...sender, timeoutMs: HANDHELD_SERVER_TIMEOUT_MS };
    const all = emptyTally();
    const viaServer = emptyTally();
    for (const head of heads) {
      // The waiter walks on while commands leave.
      const route = routeFor(head, factsOf(db, link));
      const actor = head.actorUserId ?? atWork;
      const isForMother = route.via === 'mother' && actor !== '';
      const toCloud = () => sendToCloud(toServer, db, head);
      const outcome = isForMother
        ? await forward(db, head, {
            link,
            sender,
            productPrice,
            actorUserId: actor,
            adopt: route.adopt,
            sendToCloud: toCloud,
          })
        : await toCloud();
      if (!outcome) continue;
      all[outcome] += 1;
      if (!isForMother) viaServer[outcome] += 1;
    }
    return { ...all, viaServer };
  };
}

async function sendToCloud(sender: CommandSender, db: LocalDb, head: QueuedCommand): Promise<SendOutcome | null> {
  const outcome = (await tellOfLines(sender, db, head)) ?? (await sendOne(sender, db, head));
  // Without the dishes that only the mother till knows of, the cloud adds the order up differently. Nobody need look into it.
  if (head.orderId !== null && takenByMother(db, head.orderId).made.size > 0) clearDivergence(db, head.orderId);
  return outcome;
}

const factsOf = (db: LocalDb, link: HandheldLink) => ({
  isLinked: link.isUp(),
  motherKnows: (orderId: string) => link.knowsOrder(orderId),
  serverSnapshot: (orderId: string) => readServerSnapshot(db, orderId),
});

import type { LocalDb } from '../../../store/local-db';
import { clearDivergence } from '../../../store/orders/divergence';
import { asUserId } from '../../../store/permissions/ids';
import { readPersonId } from '../../../store/settings/operator';
import type { SyncRoad } from '../../engine/sync-engine';
import { readServerSnapshot } from '../../snapshots/server-snapshots';
import { takenByMother } from '../../snapshots/taken-by-mother';
import { letKitchenPass } from '../../outbox/queue/command-moves';
import { headOfLane, headsByLane } from '../../outbox/queue/lane-heads';
import { hasSendable, isFirstInLane } from '../../outbox/queue/next-sendable';
import type { QueuedCommand } from '../../outbox/queue/queued-command';
import { HANDHELD_SERVER_TIMEOUT_MS, type CommandSender } from '../command-sender';
import { sendOne } from '../send-one';
import { emptyTally, type SendOutcome } from '../send-outcome';
import { createCloudTurns } from './cloud-turns';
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

/**
 * The way of a handheld's commands: what the mother till can do goes to her while she is near, the rest to the cloud. She goes
 * first with all that she can do, for the kitchen doesn't wait while the cloud keeps a handheld waiting.
 */
export function handheldRoad({ link, actorUserId, productPrice }: Handheld): SyncRoad {
  const cloudTurns = createCloudTurns();
  return async (sender, db, heads) => {
    const atWork = actorUserId();
    const toServer = { ...sender, timeoutMs: HANDHELD_SERVER_TIMEOUT_MS };
    const all = emptyTally();
    const viaServer = emptyTally();
    const forCloud: QueuedCommand[] = [];
    const passing = link.isUp() && cloudTurns.areInVain() ? kitchenFirst(db) : [];
    for (const head of [...passing, ...heads]) {
      // The waiter walks on while commands leave.
      const route = routeFor(head, factsOf(db, link));
      const actor = head.actorUserId ?? makerOf(db, head) ?? atWork;
      if (route.via === 'server' || actor === '') {
        forCloud.push(head);
        continue;
      }
      const outcome = await forward(db, head, {
        link,
        sender,
        productPrice,
        actorUserId: actor,
        adopt: route.adopt,
        sendToCloud: () => sendToCloud(toServer, db, head),
      });
      if (outcome) all[outcome] += 1;
    }
    if (all.sent > 0) return { ...all, viaServer };

    for (const head of link.isUp() ? cloudTurns.take(forCloud) : forCloud) {
      const outcome = await sendToCloud(toServer, db, head);
      if (!outcome) continue;
      all[outcome] += 1;
      viaServer[outcome] += 1;
      cloudTurns.note(head, outcome);
      if (outcome === 'unanswered' && link.isUp()) break;
    }
    return { ...all, viaServer };
  };
}

/** The dishes of an order don't wait for its guests' name to arrive. Answers what may leave instead of it. */
const kitchenFirst = (db: LocalDb): QueuedCommand[] =>
  [...headsByLane(db).values()]
    .filter((head) => letKitchenPass(db, head) && hasSendable(db, head.orderId!))
    .map(({ orderId }) => headOfLane(db, orderId)!);

/** Whoever has taken over since may not do it, and the cloud would refuse it to them. */
const makerOf = (db: LocalDb, { madeByUserId }: QueuedCommand) =>
  madeByUserId === null ? null : readPersonId(db, asUserId(madeByUserId));

async function sendToCloud(sender: CommandSender, db: LocalDb, head: QueuedCommand): Promise<SendOutcome | null> {
  const told = await tellOfLines(sender, db, head);
  // The lines that it names may be back in the queue, to be told first: the cloud would pass over dishes it doesn't know.
  if (told === null && !isFirstInLane(db, head.id)) return null;
  const outcome = told ?? (await sendOne(sender, db, head));
  // Without the dishes that only the mother till knows of, the cloud adds the order up differently. Nobody need look into it.
  if (head.orderId !== null && takenByMother(db, head.orderId).made.size > 0) clearDivergence(db, head.orderId);
  return outcome;
}

const factsOf = (db: LocalDb, link: HandheldLink) => ({
  isLinked: link.isUp(),
  motherKnows: (orderId: string) => link.knowsOrder(orderId),
  serverSnapshot: (orderId: string) => readServerSnapshot(db, orderId),
});

import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { log } from '../../platform/log';
import { houseNow } from '../../store/server-clock';
import { cardTxById, unknownTxs, type CardTx } from '../ledger/card-tx';
import {
  CLOUD_CARD_DEADLINE_MS,
  CLOUD_CARD_POLL_MS,
  defaultCardCloudDeps,
  settleFromServer,
  waitForNews,
  type CardCloudDeps,
} from './card-cloud-service';

/** "resolved" is what this question has written; "over" says that no further one will tell more. */
type Standing = 'over' | 'pending' | 'resolved';

/** The charges that the terminal had in hand when the cloud was last asked. */
const inHand = new Set<string>();

/** Whether the guest may still pay: nobody can say yet that they didn't. */
export const isAtCloudTerminal = (tx: CardTx): boolean => inHand.has(tx.id) && houseNow().getTime() < deadlineOf(tx);

async function askCloud(db: LocalDb, tx: CardTx, locationId: string, service: CardCloudDeps): Promise<Standing> {
  const { id: txId } = tx;
  let view;
  try {
    view = await service.status(txId, locationId);
  } catch (error) {
    log.warn('carta cloud: recupero, stato non letto', { txId }, error);
    return 'pending';
  }
  inHand.delete(txId);
  // Over a slow line the question may be faster than the request that it is about.
  if (!view) return service.now() < deadlineOf(tx) ? 'pending' : 'over';
  if (view.status === 'unknown') return 'over';
  const answer = view;
  const verdict = await onceDiskIsWell(() => settleFromServer(db, txId, answer));
  if (verdict === null) {
    inHand.add(txId);
    return 'pending';
  }
  return verdict === 'settled' ? 'resolved' : 'over';
}

/** Until then a guest may still be at the terminal. */
export const deadlineOf = ({ startedAt }: CardTx) => (Date.parse(startedAt) || 0) + CLOUD_CARD_DEADLINE_MS;

/** Asks the cloud about a charge that nobody is sure of, at least once; a deadline of now asks exactly once. */
export async function resolveCloudCardTx(
  db: LocalDb,
  tx: CardTx,
  locationId: string,
  service: CardCloudDeps = defaultCardCloudDeps,
  deadline: number = deadlineOf(tx),
): Promise<'resolved' | 'still_unknown'> {
  if (tx.state !== 'unknown') return 'still_unknown';
  let standing = await askCloud(db, tx, locationId, service);
  while (standing === 'pending' && service.now() < deadline) {
    await waitForNews(service, tx.id, CLOUD_CARD_POLL_MS);
    standing = await askCloud(db, tx, locationId, service);
  }
  if (standing === 'pending') followCloudCardTx(tx.id);
  return standing === 'resolved' ? 'resolved' : 'still_unknown';
}

const ASK_AGAIN_MS = 60_000;

let follow: ((txId: string) => void) | null = null;

/** Has the till's session find out by itself how a charge ended. */
export const followCloudCardTx = (txId: string): void => follow?.(txId);

/** Follows every charge that nobody is sure of until the cloud has told all it will, or the session is over. */
export function startCloudCardRecovery(
  db: LocalDb,
  locationId: string,
  service: CardCloudDeps = defaultCardCloudDeps,
): () => void {
  const session = new AbortController();
  const { signal } = session;
  const followed = new Set<string>();

  async function untilClear(txId: string): Promise<void> {
    for (;;) {
      const tx = await onceDiskIsWell(() => cardTxById(db, txId));
      if (tx?.state !== 'unknown' || tx.kind !== 'payment') return;
      const standing = await askCloud(db, tx, locationId, service);
      if (standing === 'resolved') log.info('carta cloud: riga in sospeso chiusa dal server', { txId });
      if (standing !== 'pending') return;
      const pause = service.now() < deadlineOf(tx) ? CLOUD_CARD_POLL_MS : ASK_AGAIN_MS;
      await waitForNews(service, txId, pause, signal);
      if (signal.aborted) return;
    }
  }

  const followHere = (txId: string) => {
    if (followed.has(txId)) return;
    followed.add(txId);
    untilClear(txId)
      .catch((error: unknown) => log.warn('carta cloud: recupero non riuscito', { txId }, error))
      .finally(() => followed.delete(txId));
  };

  follow = followHere;
  void onceDiskIsWell(() => {
    for (const { id } of unknownTxs(db)) followHere(id);
  });
  return () => {
    session.abort();
    if (follow === followHere) follow = null;
  };
}

import { resolveCloudCardTx } from '../../card/cloud/recovery';
import { cardTxById } from '../../card/ledger/card-tx';
import { askLastCardResult } from '../../card/terminal/ask-card-terminal';
import { log } from '../../platform/log';
import { onceDiskIsWell } from '../../store/db/once-disk-is-well';
import type { LocalDb } from '../../store/local-db';
import { houseNow } from '../../store/server-clock';
import { stampOf, type ApprovedCharge, type CardCharge } from './card-charge';
import type { CardPort } from './card-road';

export type AskedVerdict = ApprovedCharge | { kind: 'not_paid' } | { kind: 'pending' };

/** Finds out how a charge stands that nobody waits for any longer. */
export async function askCardOutcome(db: LocalDb, charge: CardCharge, port: CardPort): Promise<AskedVerdict> {
  if (charge.kind === 'approved') return charge;
  if (charge.code !== 'unknown') return { kind: 'not_paid' };
  const txId = charge.cardTxId;
  if (!txId) return { kind: 'pending' };
  try {
    await onceDiskIsWell(() => askWhoCharged(db, txId, port));
    const tx = await onceDiskIsWell(() => cardTxById(db, txId));
    if (tx?.state === 'approved') return { kind: 'approved', amountCents: tx.amountCents, stamp: stampOf(txId, tx) };
    return { kind: tx?.state === 'declined' || tx?.state === 'aborted' ? 'not_paid' : 'pending' };
  } catch (error) {
    log.error('carta: domanda dell’esito non riuscita', { txId }, error);
    return { kind: 'pending' };
  }
}

async function askWhoCharged(db: LocalDb, txId: string, port: CardPort): Promise<void> {
  const tx = cardTxById(db, txId);
  if (tx?.state !== 'unknown') return;
  if (port.kind === 'cloud') {
    // Asked once; if it isn't over yet, the session goes on asking by itself.
    await resolveCloudCardTx(db, tx, port.locationId, undefined, houseNow().getTime());
    return;
  }
  const verdict = await askLastCardResult(db, txId);
  if (verdict !== 'resolved') log.info('carta: esito chiesto, non attribuito', { txId, verdict });
}

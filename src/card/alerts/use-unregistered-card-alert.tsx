import { useEffect, useState } from 'react';
import { PAYMENT_WRITE_PERMISSION } from '../../accounts/bar/device-mode';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { hasPermission } from '../../store/permissions/active-permissions';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { ruleText } from '../../sync/refusals/rule-text';
import type { AlertEntry } from '../../ui/alerts/alert-entry';
import { BUSY_TEXTS } from '../diagnostics/terminal-texts';
import { UnclearCharges } from '../diagnostics/unclear-charges';
import { unknownTxs } from '../ledger/card-tx';
import { notifyCardTxChanged, subscribeCardTxChanged } from '../ledger/card-tx-changed';
import { UnregisteredCharge } from './unregistered-charge';
import { unregisteredCardTxs } from './unregistered-card-txs';

export interface CardMoneyTill {
  db: LocalDb;
  engine: Pick<SyncEngine, 'kick' | 'status' | 'subscribe'>;
  locationId: string;
  record(txId: string): { ok: true } | { ok: false; reason: string };
}

const readCharges = (db: LocalDb) => ({
  unregistered: unregisteredCardTxs(db),
  // Where the payment is recorded already, or there is no order, nobody is charged again.
  unclear: unknownTxs(db).filter(({ orderId, paymentId }) => orderId !== null && paymentId === null),
});

function useCharges({ db, engine }: CardMoneyTill) {
  const [charges, setCharges] = useState(() => readCharges(db));
  useEffect(() => {
    const read = () => setCharges(readCharges(db));
    read();
    let { flagged } = engine.status();
    const stopCards = subscribeCardTxChanged(read);
    // The cloud may refuse a payment long after the card was charged.
    const stopStatus = engine.subscribe((status) => {
      if (status.flagged === flagged) return;
      ({ flagged } = status);
      read();
    });
    return () => {
      stopCards();
      stopStatus();
    };
  }, [db, engine]);
  return charges;
}

/** Tells of the money that a card terminal took, or may have taken, without a payment on this till. */
export function useUnregisteredCardAlert(till: CardMoneyTill): AlertEntry | null {
  const { db, engine, locationId } = till;
  const { unregistered, unclear } = useCharges(till);
  const [isAsking, ask] = useOneAtATime();
  const count = unregistered.length + unclear.length;
  if (count === 0) return null;

  const offReason = hasPermission(db, locationId, PAYMENT_WRITE_PERMISSION) ? null : ruleText('permission_missing');
  const record = (txId: string): string | null => {
    const answer = till.record(txId);
    if (answer.ok) {
      log.info('carta non registrata: incasso registrato dall’avviso', { txId });
      engine.kick();
    } else log.warn('carta non registrata: incasso rifiutato in cassa', { txId });
    notifyCardTxChanged();
    return answer.ok ? null : answer.reason;
  };
  return {
    id: 'unregistered-card',
    label: labelOf(unregistered.length, unclear.length),
    count,
    severity: 'danger',
    icon: 'credit-card',
    detail: (
      <>
        {unregistered.map((charge) => (
          <UnregisteredCharge key={charge.tx.id} {...{ db, charge, offReason }} onRecord={record} />
        ))}
        <UnclearCharges
          db={db}
          txs={unclear}
          offReason={offReason ?? (isAsking ? BUSY_TEXTS.ask : null)}
          onAsk={(question) => void ask(question)}
        />
      </>
    ),
  };
}

function labelOf(unregistered: number, unclear: number): string {
  if (unregistered === 0) return unclear === 1 ? 'Carta da chiarire' : `${unclear} carte da chiarire`;
  return unregistered === 1 ? 'Carta non registrata' : `${unregistered} carte non registrate`;
}

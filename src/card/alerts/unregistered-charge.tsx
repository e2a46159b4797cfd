import { useState } from 'react';
import { settlePayment } from '../../accounts/authorize/settle-payment';
import { formatCents } from '../../domain/money/cents';
import { clockTime } from '../../domain/time/clock-time';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import { orderMoneyAroundCardTx } from '../../store/payments/money-around-card-tx';
import { houseInstant } from '../../store/server-clock';
import { ruleText } from '../../sync/refusals/rule-text';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import type { CardTx } from '../ledger/card-tx';
import { chargedGuest } from './charged-guest';
import { dismissUnregisteredCardTx, type UnregisteredCardTx } from './unregistered-card-txs';

interface UnregisteredChargeProps {
  charge: UnregisteredCardTx;
  /** Answers why it couldn't be done. */
  onRecord: (txId: string) => string | null;
}

/** Money that a terminal has taken and no payment speaks of: somebody records it, or settles it by hand. */
export function UnregisteredCharge({ charge: { tx, refusedRule }, onRecord }: UnregisteredChargeProps) {
  const { db } = useTill();
  const [failure, setFailure] = useState<string | null>(null);
  const [isAsking, setAsking] = useState(false);
  const label = chargeLabel(db, tx);
  const money = orderMoneyAroundCardTx(db, tx);
  const warnings = [
    money?.remainingCents === 0 &&
      'Questo conto è già pagato: se il cliente ha pagato due volte, ridagli i soldi dal terminale e premi «Non registrare».',
    money?.laterCents &&
      `Dopo questa carta sono stati registrati ${formatCents(money.laterCents)}: controlla prima di registrare.`,
    refusedRule !== null && ruleText(refusedRule),
    failure,
  ].filter((warning) => typeof warning === 'string');

  const dismiss = () => {
    setAsking(false);
    const { id: txId, orderId, amountCents } = tx;
    try {
      if (!dismissUnregisteredCardTx(db, txId, houseInstant())) return;
    } catch (error) {
      log.error('carta non registrata: scelta dell’operatore non scritta', error);
      return setFailure('Non è stato possibile scriverlo: riprova.');
    }
    log.warn('carta non registrata: l’operatore ha scelto di non registrare l’incasso', {
      txId,
      orderId,
      amountCents,
    });
  };

  return (
    <Stack>
      <PosText weight="medium">{`Pagamento con carta riuscito ma non registrato — ${label}`}</PosText>
      {money && (
        <PosText variant="caption" tone="muted">
          {`Già incassato ${formatCents(money.collectedCents)} · residuo ${formatCents(money.remainingCents)}`}
        </PosText>
      )}
      {warnings.map((warning) => (
        <PosText key={warning} variant="caption" tone="danger">
          {warning}
        </PosText>
      ))}
      <Row wrap>
        {refusedRule === null && (
          <PosButton label="Registra incasso" onPress={() => void settlePayment(() => setFailure(onRecord(tx.id)))} />
        )}
        <PosButton label="Non registrare" color="neutral" variant="outlined" onPress={() => setAsking(true)} />
      </Row>
      <PosDialog
        visible={isAsking}
        icon={{ name: 'trash-2', tone: 'danger' }}
        title="Non registrare l’incasso?"
        text={`${label}: i soldi risultano presi sul terminale. Se non registri l’incasso, l’ordine resta da pagare e la differenza va sistemata a mano (cassa web, o storno sul terminale). La transazione resta nella diagnostica della carta.`}
        onDismiss={() => setAsking(false)}
        cancel={<PosButton label="Annulla" color="neutral" variant="outlined" onPress={() => setAsking(false)} />}
        actions={<PosButton label="Non registrare" color="error" onPress={() => void settlePayment(dismiss)} />}
      />
    </Stack>
  );
}

function chargeLabel(db: LocalDb, { orderId, amountCents, startedAt }: CardTx): string {
  const time = clockTime(startedAt);
  return `${chargedGuest(db, orderId)}, ${formatCents(amountCents)}${time && ` delle ${time}`}`;
}

import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { settlePayment } from '../../accounts/authorize/settle-payment';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import type { AlertEntry } from '../../ui/alerts/alert-entry';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { useStored } from '../../ui/use-stored';
import { chargesElsewhere } from '../cloud/charges-elsewhere';
import { BUSY_TEXTS } from '../diagnostics/terminal-texts';
import { UnclearCharges } from '../diagnostics/unclear-charges';
import { ChargeElsewhereQuestion } from './charge-elsewhere';
import { UnregisteredCharge } from './unregistered-charge';
import { unclearCardTxs, unregisteredCardTxs } from './unregistered-card-txs';

const readCharges = (db: LocalDb) => ({
  unregistered: unregisteredCardTxs(db),
  unclear: unclearCardTxs(db),
  elsewhere: chargesElsewhere(db),
});

/** Answers why the charge can't be recorded as a payment, or null when it was. */
export type RecordCharge = (txId: string) => string | null;

/** Tells of the money that a card terminal took, or may have taken, without a payment on this till. */
export function useUnregisteredCardAlert(recordCharge: RecordCharge): AlertEntry | null {
  const { engine } = useTill();
  const { unregistered, unclear, elsewhere } = useStored(readCharges);
  const [isAsking, ask] = useOneAtATime();
  const count = unregistered.length + unclear.length + elsewhere.length;
  if (count === 0) return null;

  const record: RecordCharge = (txId) => {
    const reason = recordCharge(txId);
    if (reason === null) {
      log.info('carta non registrata: incasso registrato dall’avviso', { txId });
      engine.kick();
    } else log.warn('carta non registrata: incasso rifiutato in cassa', { txId });
    return reason;
  };
  return {
    id: 'unregistered-card',
    label: labelOf(unregistered.length, unclear.length + elsewhere.length),
    count,
    severity: 'danger',
    icon: 'credit-card',
    detail: (
      <Shielded shown={[...unregistered.map(({ tx }) => tx), ...unclear, ...elsewhere].map(({ id }) => id).join()}>
        {unregistered.map((charge) => (
          <UnregisteredCharge key={charge.tx.id} charge={charge} onRecord={record} />
        ))}
        {elsewhere.map((charge) => (
          <ChargeElsewhereQuestion key={charge.id} charge={charge} />
        ))}
        <UnclearCharges
          txs={unclear}
          offReason={isAsking ? BUSY_TEXTS.ask : null}
          decide={settlePayment}
          onAsk={(question) => void ask(question)}
        />
      </Shielded>
    ),
  };
}

/** Each settles somebody's money: none of them takes a tap that was meant for the one that stood there. */
function Shielded({ shown, children }: { shown: string; children: ReactNode }) {
  return <View style={[styles.charges, useDoubleTapShield(shown)]}>{children}</View>;
}

const styles = StyleSheet.create({ charges: { gap: spacing.md } });

function labelOf(unregistered: number, unclear: number): string {
  if (unregistered === 0) return unclear === 1 ? 'Carta da chiarire' : `${unclear} carte da chiarire`;
  return unregistered === 1 ? 'Carta non registrata' : `${unregistered} carte non registrate`;
}

import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useRef, useState, type ReactNode } from 'react';
import { messageOf } from '../../domain/message-of';
import { log } from '../../platform/log';
import { readOrder, resolveOrderId } from '../../store/orders/work-order';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { TablePickerDialog } from '../table-picker-dialog';
import { reopenClosedOrder, reopenTableChoice, type ReopenOutcome } from './reopen-order';

export interface ReopenFlow {
  start: (orderId: string) => void;
  /** Why it didn't work the last time. */
  notice: string | null;
  /** What the flow asks and tells, for the page to draw over itself. */
  dialogs: ReactNode;
}

/** Takes the operator from an order that is over to a new one with the same lines. */
export function useReopenFlow(): ReopenFlow {
  const { db, engine } = useTill();
  const navigation = usePosNavigation();
  // Two taps may both come before anything is drawn, and must make one order.
  const isPending = useRef(false);
  useFocusEffect(useCallback(() => void (isPending.current = false), []));
  const [picking, setPicking] = useState<string | null>(null);
  const [incomplete, setIncomplete] = useState<ReopenOutcome | null>(null);
  const [notice, setNotice] = useState<string | null>(null);

  const openRegister = (orderId: string) => navigation.navigate('Service', { screen: 'Register', params: { orderId } });

  function finish(oldId: string, tableId: string | null): void {
    setPicking(null);
    setNotice(null);
    try {
      const outcome = reopenClosedOrder(db, oldId, tableId);
      engine.kick();
      if (outcome.skipped.length === 0 && !outcome.lostDiscount) openRegister(outcome.orderId);
      else setIncomplete(outcome);
    } catch (error) {
      log.error('ordini: riapertura non riuscita', messageOf(error));
      setNotice('Non è stato possibile riaprire l’ordine: riprova.');
      isPending.current = false;
    }
  }

  function start(askedId: string): void {
    const order = readOrder(db, resolveOrderId(db, askedId) ?? askedId);
    if (isPending.current || !order) return;
    const choice = reopenTableChoice(db, order);
    isPending.current = true;
    if (choice.kind === 'pick') setPicking(order.id);
    else finish(order.id, choice.kind === 'same' ? choice.tableId : null);
  }

  const stay = () => {
    setPicking(null);
    setIncomplete(null);
    isPending.current = false;
  };
  const dialogs = (
    <>
      <TablePickerDialog
        visible={picking !== null}
        title="Il tavolo è occupato: dove lo riapro?"
        onCancel={stay}
        onSelect={(tableId) => picking !== null && finish(picking, tableId)}
      />
      <PosDialog
        visible={incomplete !== null}
        title="Ordine riaperto"
        onDismiss={stay}
        actions={
          <PosButton
            label="Apri l’ordine"
            onPress={() => {
              setIncomplete(null);
              if (incomplete) openRegister(incomplete.orderId);
            }}
          />
        }
      >
        {incomplete?.lostDiscount && <PosText>Lo sconto non è stato ricopiato: se vale ancora, rifallo.</PosText>}
        {/* A whole banquet may be on the list: it scrolls. */}
        {incomplete !== null && incomplete.skipped.length > 0 && (
          <PosText tone="muted">
            {`Non ricopiati, perché oggi non si possono battere così (fuori catalogo, senza prezzo o con le scelte cambiate): ${incomplete.skipped.join(', ')}.`}
          </PosText>
        )}
      </PosDialog>
    </>
  );
  return { start, notice, dialogs };
}

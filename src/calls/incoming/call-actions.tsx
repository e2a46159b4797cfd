import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SalesChannel } from '../../api/schema-enums';
import { COUNTER_COVERS, createOrderFor } from '../../orders/create-order-for';
import { recognizeCaller } from '../../store/calls/callers';
import type { LocalDb } from '../../store/local-db';
import { hasPermission } from '../../store/permissions/active-permissions';
import { channelBlockedReason } from '../../store/session/session-menus';
import { houseNow } from '../../store/server-clock';
import { readTillIdentity } from '../../store/session/till-identity';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import type { RegisterParams } from '../../ui/routes/route-params';
import { useStored } from '../../ui/use-stored';
import { RowWithButton } from '../row-with-button';
import { callerOrders } from './caller-orders';
import { openRegister } from './open-register';
import { createOrderForCaller } from './order-for-caller';

export const UNKNOWN_NUMBER = 'Numero sconosciuto';

export interface CallActionsProps {
  db: LocalDb;
  engine: Pick<SyncEngine, 'kick'>;
  phoneNumber: string;
  /** As the phone knows them; may be empty. */
  callerName: string;
  /** Called just before the register opens. */
  onNavigated: () => void;
  onAttend?: () => void;
}

/** Who is calling, and what can be done for them. */
export function CallActions(props: CallActionsProps) {
  const locationId = readSelectedLocationId(props.db);
  if (locationId !== null) return <Caller key={props.phoneNumber} {...props} locationId={locationId} />;
  return <PosText tone="muted">Nessuna sede scelta su questa cassa: non si possono aprire ordini.</PosText>;
}

function Caller({
  db,
  engine,
  locationId,
  phoneNumber,
  callerName,
  onNavigated,
  onAttend,
}: CallActionsProps & { locationId: string }) {
  const [now] = useState(houseNow);
  const { displayName, orders } = useStored(() => {
    const caller = recognizeCaller(db, locationId, phoneNumber);
    return { ...caller, orders: callerOrders(db, locationId, { ...caller, phoneNumber }, now) };
  }, [locationId, phoneNumber, now]);
  const { menu } = readTillIdentity(db);
  const reasonAgainst = (channel: SalesChannel) =>
    hasPermission(db, locationId, 'order.write')
      ? channelBlockedReason(menu, channel)
      : 'non puoi aprire ordini con questo profilo';

  // Two taps may both come before the window is gone, and must make one order.
  const hasOpened = useRef(false);
  const openNew = (order: () => RegisterParams) => {
    if (hasOpened.current) return;
    const orderOnce = () => {
      const params = order();
      hasOpened.current = true;
      return params;
    };
    openRegister(orderOnce, onNavigated);
    engine.kick();
  };
  const openCounter = () =>
    openNew(() => ({ orderId: createOrderFor(db, { locationId, tableId: null, people: COUNTER_COVERS }) }));
  const openFor = (channel: Parameters<typeof createOrderForCaller>[1]['channel']) => () =>
    openNew(() => ({
      orderId: createOrderForCaller(db, { locationId, phoneNumber, channel }),
      openFulfillment: true,
    }));

  return (
    <View style={styles.caller}>
      <View>
        <PosText variant="title" weight="medium">
          {callerName || displayName || UNKNOWN_NUMBER}
        </PosText>
        <PosText tone="muted">{phoneNumber}</PosText>
      </View>
      {orders.map((order) => (
        <RowWithButton
          key={order.id}
          title={order.title}
          caption={order.etaLabel}
          late={order.late}
          action="Apri"
          onPress={() => openRegister(() => ({ orderId: order.id }), onNavigated)}
        />
      ))}
      <View style={styles.buttons}>
        <PosButton
          label="Banco"
          color="neutral"
          variant="outlined"
          disabledReason={reasonAgainst(SalesChannel.DineIn)}
          onPress={openCounter}
          style={styles.button}
        />
        <PosButton
          label="Asporto"
          disabledReason={reasonAgainst(SalesChannel.Takeaway)}
          onPress={openFor(SalesChannel.Takeaway)}
          style={styles.button}
        />
        <PosButton
          label="Domicilio"
          disabledReason={reasonAgainst(SalesChannel.Delivery)}
          onPress={openFor(SalesChannel.Delivery)}
          style={styles.button}
        />
      </View>
      {onAttend && <PosButton label="Attendi" variant="outlined" color="neutral" onPress={onAttend} />}
    </View>
  );
}

const styles = StyleSheet.create({
  caller: { gap: spacing.md },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  button: { flexGrow: 1 },
});

import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SalesChannel } from '../../api/schema-enums';
import { COUNTER_COVERS, createOrderFor } from '../../orders/create-order-for';
import { recognizeCaller } from '../../store/calls/callers';
import { hasPermission } from '../../store/permissions/active-permissions';
import { channelBlockedReason } from '../../store/session/session-menus';
import { houseNow } from '../../store/server-clock';
import { readMenuInForce } from '../../store/session/menu-in-force';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { Row } from '../../ui/kit/layout/row';
import { Stack } from '../../ui/kit/layout/stack';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import type { CallerToServe, RegisterParams } from '../../ui/routes/route-params';
import { useStored } from '../../ui/use-stored';
import { RowWithButton } from '../row-with-button';
import { callerOrders } from './caller-orders';
import { openRegister } from './open-register';

export const UNKNOWN_NUMBER = 'Numero sconosciuto';

export interface CallActionsProps {
  phoneNumber: string;
  /** As the phone knows them; may be empty. */
  callerName: string;
  /** Called just before the register opens. */
  onNavigated: () => void;
  onAttend?: () => void;
}

/** Who is calling, and what can be done for them. */
export function CallActions(props: CallActionsProps) {
  const { locationId } = useTill();
  if (locationId !== '') return <Caller key={props.phoneNumber} {...props} />;
  return <PosText tone="muted">Nessuna sede scelta su questa cassa: non si possono aprire ordini.</PosText>;
}

function Caller({ phoneNumber, callerName, onNavigated, onAttend }: CallActionsProps) {
  const { db, engine, locationId } = useTill();
  const [now] = useState(houseNow);
  const { displayName, orders, menu, canWrite } = useStored(
    (stored) => {
      const caller = recognizeCaller(stored, locationId, phoneNumber);
      return {
        displayName: caller.displayName,
        orders: callerOrders(stored, locationId, { ...caller, phoneNumber }, now),
        menu: readMenuInForce(stored),
        canWrite: hasPermission(stored, locationId, 'order.write'),
      };
    },
    [locationId, phoneNumber, now],
  );
  const reasonAgainst = (channel: SalesChannel) =>
    canWrite ? channelBlockedReason(menu, channel) : 'non puoi aprire ordini con questo profilo';
  // The orders of a caller who has just been recognised push down the buttons that make new ones.
  const shield = useDoubleTapShield(orders.map(({ id }) => id).join());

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
  // Many a call comes to nothing, and leaves no order.
  const openFor = (channel: CallerToServe['channel']) => () =>
    openNew(() => ({ orderId: null, caller: { phoneNumber, channel }, openFulfillment: true }));

  return (
    <Stack gap="md" style={shield}>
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
      <Row wrap>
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
      </Row>
      {onAttend && <PosButton label="Attendi" variant="outlined" color="neutral" onPress={onAttend} />}
    </Stack>
  );
}

const styles = StyleSheet.create({
  button: { flexGrow: 1 },
});

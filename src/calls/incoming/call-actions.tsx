import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SalesChannel } from '../../api/schema-enums';
import { COUNTER_COVERS, createOrderFor } from '../../orders/create-order-for';
import { recognizeCaller } from '../../store/calls/callers';
import type { LocalDb } from '../../store/local-db';
import { hasPermission } from '../../store/permissions/active-permissions';
import { channelBlockedReason } from '../../store/session/session-menus';
import { readTillIdentity } from '../../store/session/till-identity';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../ui/kit/theme';
import { useCatalogVersion } from '../../ui/use-catalog-version';
import { callerOrders, type CallerOrder } from './caller-orders';
import { openRegister } from './open-register';
import { createOrderForCaller } from './order-for-caller';

export interface CallActionsProps {
  db: LocalDb;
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
  locationId,
  phoneNumber,
  callerName,
  onNavigated,
  onAttend,
}: CallActionsProps & { locationId: string }) {
  const version = useCatalogVersion();
  const [now] = useState(() => new Date());
  const { displayName, orders } = useMemo(() => {
    const caller = recognizeCaller(db, locationId, phoneNumber);
    return { ...caller, orders: callerOrders(db, locationId, { ...caller, phoneNumber }, now) };
    // oxlint-disable-next-line react/exhaustive-deps -- who has just come down from the cloud is recognised too
  }, [db, locationId, phoneNumber, now, version]);
  const { menu } = readTillIdentity(db);
  const reasonAgainst = (channel: SalesChannel) =>
    hasPermission(db, locationId, 'order.write')
      ? channelBlockedReason(menu, channel)
      : 'non puoi aprire ordini con questo profilo';

  const openCounter = () =>
    openRegister(
      () => ({ orderId: createOrderFor(db, { locationId, tableId: null, people: COUNTER_COVERS }) }),
      onNavigated,
    );
  const openFor = (channel: Parameters<typeof createOrderForCaller>[1]['channel']) => () =>
    openRegister(
      () => ({ orderId: createOrderForCaller(db, { locationId, phoneNumber, channel }), openFulfillment: true }),
      onNavigated,
    );

  return (
    <View style={styles.caller}>
      <View>
        <PosText variant="title" weight="medium">
          {callerName || displayName || 'Numero sconosciuto'}
        </PosText>
        <PosText tone="muted">{phoneNumber}</PosText>
      </View>
      {orders.map((order) => (
        <OrderRow
          key={order.id}
          order={order}
          onOpen={() => openRegister(() => ({ orderId: order.id }), onNavigated)}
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

const OrderRow = ({ order: { title, etaLabel, late }, onOpen }: { order: CallerOrder; onOpen: () => void }) => (
  <View style={styles.order}>
    <View style={styles.texts}>
      <PosText weight="medium">{title}</PosText>
      <PosText variant="caption" tone={late ? 'danger' : 'muted'}>
        {etaLabel}
      </PosText>
    </View>
    <PosButton label="Apri" shape="pill" color="secondary" onPress={onOpen} />
  </View>
);

const styles = StyleSheet.create({
  caller: { gap: spacing.md },
  order: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.sm,
    paddingLeft: spacing.md,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.tile,
  },
  texts: { flex: 1 },
  buttons: { flexDirection: 'row', gap: spacing.sm },
  button: { flex: 1 },
});

import { useCallback, useEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { orderNumberText, orderPlaceText } from '../../orders/order-texts';
import { readFloors, readTables } from '../../store/catalogue/readers/places';
import type { LocalDb } from '../../store/local-db';
import { OPEN_ORDER_STATUS } from '../../store/orders/work-order';
import { orderChannelBlockedReason } from '../../store/session/session-menus';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useIsWide } from '../../ui/kit/screen-class';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing } from '../../ui/kit/theme';
import { RegisterBar } from '../appearance/register-bar';
import { RegisterDialogs } from '../appearance/register-dialogs';
import { useResetTypingOnLeave } from '../keypad/use-reset-typing-on-leave';
import { LayoutNarrow } from '../layouts/layout-narrow';
import { LayoutWide } from '../layouts/layout-wide';
import { OrderDialogs } from './order-dialogs';
import type { RegisterHost, RegisterPage, RegisterState } from './register-page';
import { shownOrder, type ShownOrder } from './shown-order';
import { useRegisterPage } from './use-register-page';
import { useRegisterView } from './use-register-view';

export interface RegisterScreenProps {
  db: LocalDb;
  engine: SyncEngine;
  /** Null shows the counter, waiting for its next order. */
  orderId: string | null;
  /** Hears what the guests' side of the till should know. */
  tellDisplay?: RegisterHost['tellDisplay'];
}

const toNobody = () => {};
const NOT_HERE =
  'Questo ordine non è su questa cassa: se lo ha aperto un altro dispositivo arriva con la prossima sincronizzazione.';

/** One order on the till. */
export function RegisterScreen({ db, engine, orderId, tellDisplay = toNobody }: RegisterScreenProps) {
  const [page, state] = useRegisterPage({ db, engine, orderId, tellDisplay });
  const online = useSyncExternalStore(engine.subscribe, () => engine.status().online);
  const order = shownOrder(page);
  const wrongMenu = order && orderChannelBlockedReason(state.menu, order.channel);
  return (
    <Screen belowBar>
      {wrongMenu ? (
        <Unavailable page={page} title="Ordine di un altro menu" reason={wrongMenu} />
      ) : order ? (
        <OpenRegister page={page} state={state} order={order} online={online} />
      ) : (
        <Unavailable page={page} title="Ordine non disponibile" reason={state.snapshot.readError ?? NOT_HERE} />
      )}
      <RegisterDialogs page={page} state={state} online={online} />
    </Screen>
  );
}

function Unavailable({ page, title, reason }: { page: RegisterPage; title: string; reason: string }) {
  useEffect(page.closeAllDialogs, [page]);
  return (
    <View style={styles.unavailable}>
      <RegisterBar title={title} />
      <PosText tone="muted">{reason}</PosText>
    </View>
  );
}

interface OpenRegisterProps {
  page: RegisterPage;
  state: RegisterState;
  order: ShownOrder;
  online: boolean;
}

function OpenRegister({ page, state, order, online }: OpenRegisterProps) {
  const { db } = page;
  const { tab, failure } = state;
  const isWide = useIsWide();
  const view = useRegisterView({ page, state, order, online });
  useResetTypingOnLeave(view.onModeChange, page.keyed, page.selection);
  const canType = order.status === OPEN_ORDER_STATUS && (isWide || tab === 'keypad');
  useEffect(() => {
    if (!canType) page.stopTyping();
  }, [page, canType]);

  const table = readTables(db, order.locationId).find(({ id }) => id === order.tableId);
  const floor = readFloors(db, order.locationId).find(({ id }) => id === table?.floorId);
  const place = orderPlaceText(order.tableId !== null, table?.name ?? null, order.channel);
  return (
    <>
      <RegisterBar
        title={place}
        people={order.people}
        floorName={floor?.name}
        number={orderNumberText(order.displayNumber)}
        wedged={state.snapshot.laneWedged}
        onHeadingPress={view.onHeading}
      />
      {failure !== null && <Failure text={failure} onClose={page.forgetFailure} />}
      {isWide ? <LayoutWide {...view} /> : <LayoutNarrow {...view} tab={tab} onTabChange={page.showTab} />}
      <OrderDialogs page={page} state={state} place={place} />
    </>
  );
}

function Failure({ text, onClose }: { text: string; onClose: () => void }) {
  return (
    <View accessibilityRole="alert" style={styles.failure}>
      <PosText tone="danger" style={styles.text}>
        {text}
      </PosText>
      <PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onClose} />
    </View>
  );
}

const styles = StyleSheet.create({
  unavailable: { flex: 1, padding: spacing.md },
  failure: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    backgroundColor: colors.dangerSoft,
  },
  text: { flex: 1 },
});

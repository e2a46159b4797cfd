import { useIsFocused } from '@react-navigation/native';
import { useEffect, useLayoutEffect, useMemo, useState, useSyncExternalStore, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { RegisterLayout } from '../../domain/register/layout/register-layout';
import { useMenuEdit } from '../../menu/edit/mode/menu-edit-session';
import { orderPlaceText } from '../../orders/order-texts';
import { readFloors, readTables } from '../../store/catalogue/readers/places';
import type { LocalDb } from '../../store/local-db';
import { orderChannelBlockedReason } from '../../store/session/session-menus';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { useObserved } from '../../ui/kit/observed';
import { useIsWide } from '../../ui/kit/screen-class';
import { closedWindows } from '../../ui/kit/surfaces/closed-windows';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, floatShadow, spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { useClearOrder } from '../actions/clear-order/use-clear-order';
import { RegisterBar } from '../appearance/register-bar';
import { useResetTypingOnLeave } from '../keypad/use-reset-typing-on-leave';
import { SubmitDialog } from '../kitchen-send/submit-dialog';
import { LayoutGrid } from '../layouts/configured/layout-grid';
import { LayoutNarrowConfigured } from '../layouts/configured/layout-narrow-configured';
import { layoutTraits } from '../layouts/configured/layout-traits';
import { LayoutNarrow } from '../layouts/layout-narrow';
import { LayoutWide } from '../layouts/layout-wide';
import { CounterGuard } from './counter-guard';
import { RegisterDialogs } from './dialogs/register-dialogs';
import { orderInfo } from './order-info';
import { RegisterCourses } from './register-courses';
import type { RegisterHost, RegisterPage } from './register-page';
import type { RegisterState } from './register-state';
import { shownOrder, type ShownOrder } from './shown-order';
import type { CallerToServe } from '../../ui/routes/route-params';
import type { RegisterViewProps } from './register-view-props';
import { useOrderLoyalty, type OrderLoyalty } from './use-order-loyalty';
import { useRegisterPage } from './use-register-page';
import { useRegisterView } from './use-register-view';

export interface RegisterScreenProps {
  /** Null shows the counter, waiting for its next order. */
  orderId: string | null;
  /** Who has called for the next order. */
  caller?: CallerToServe;
  /** Asks at once who gets the order, how and when. */
  openFulfillment?: boolean;
  /** Hears what the guests' side of the till should know. */
  tellDisplay?: RegisterHost['tellDisplay'];
}

const toNobody = () => {};
const NOT_HERE =
  'Questo ordine non è su questa cassa: se lo ha aperto un altro dispositivo arriva con la prossima sincronizzazione.';

/** One order on the till. */
export const RegisterScreen = (asked: RegisterScreenProps) => (
  <CounterGuard isLedHere={asked.orderId !== null || asked.caller !== undefined}>
    <Register {...asked} />
  </CounterGuard>
);

function Register({ orderId, caller, openFulfillment = false, tellDisplay = toNobody }: RegisterScreenProps) {
  const { db, engine } = useTill();
  const [page, state] = useRegisterPage({ orderId, caller, openFulfillment, tellDisplay });
  const online = useSyncExternalStore(engine.subscribe, () => engine.status().online);
  const wide = useIsLaidOutWide(page);
  const order = shownOrder(page);
  const place = order && placeOf(db, order);
  const loyalty = useOrderLoyalty(page, state);
  const wrongMenu = order && orderChannelBlockedReason(state.menu, order.channel);
  return (
    <Page visit={state.visit}>
      {wrongMenu ? (
        <Unavailable page={page} title="Ordine di un altro menu" reason={wrongMenu} />
      ) : place ? (
        <OpenRegister {...{ page, state, order, place, loyalty, online, wide }} />
      ) : (
        <Unavailable page={page} title="Ordine non disponibile" reason={state.snapshot.readError ?? NOT_HERE} />
      )}
      <RegisterDialogs {...{ page, state, loyalty, online, wide }} place={place?.name ?? ''} />
    </Page>
  );
}

/** A device that is turned while its menu is being changed keeps the layout: with it, what was typed would be gone. */
function useIsLaidOutWide({ menuEdit }: RegisterPage): boolean {
  const wide = useIsWide();
  const { editing } = useMenuEdit(menuEdit);
  const [held, hold] = useState(wide);
  if (!editing && held !== wide) hold(wide);
  return editing ? held : wide;
}

/** A tap that was meant for what stood here before, a window or another guest's order, must sell nothing here. */
function Page({ visit, children }: { visit: number; children: ReactNode }) {
  const shield = useDoubleTapShield(`${useIsFocused()} ${visit} after ${useObserved(closedWindows)} windows`, null);
  return (
    <Screen belowBar style={shield}>
      {children}
    </Screen>
  );
}

interface Place {
  name: string;
  floorName: string | undefined;
}

function placeOf(db: LocalDb, { locationId, tableId, channel }: ShownOrder): Place {
  const table = readTables(db, locationId).find(({ id }) => id === tableId);
  const floor = readFloors(db, locationId).find(({ id }) => id === table?.floorId);
  return { name: orderPlaceText(tableId !== null, table?.name ?? null, channel), floorName: floor?.name };
}

function Unavailable({ page, title, reason }: { page: RegisterPage; title: string; reason: string }) {
  useEffect(() => page.closeAllDialogs(), [page]);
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
  place: Place;
  loyalty: OrderLoyalty | null;
  online: boolean;
  wide: boolean;
}

function OpenRegister({ page, state, order, place, loyalty, online, wide }: OpenRegisterProps) {
  const { tab, failure, snapshot, ownLayout } = state;
  const traits = useMemo(() => layoutTraits(ownLayout, wide), [ownLayout, wide]);
  useLayoutEffect(() => page.drawnWith(traits), [page, traits]);
  const clearing = useClearOrder({
    orderId: snapshot.orderId,
    offReason: page.writeReason,
    approve: page.approve,
    onBlocked: (reason) => page.explain('Cestino', reason),
    onFailure: (error) => page.failed('Non è stato possibile togliere le righe: riprova.', error),
    onDone: (notice) => {
      page.changed();
      if (notice) page.explain('Cestino', notice);
    },
  });
  const isArranged = wide && ownLayout !== null;
  const info = orderInfo({ page, state, place: place.name, loyalty, inBar: !isArranged });
  const view = useRegisterView({ page, state, order, info, online, traits, clearOrder: clearing.ask });
  useResetTypingOnLeave(view.onModeChange, page.keyed, page.selection);
  const canType = view.isOpen && traits.tabToType(tab) === tab;
  useEffect(() => {
    if (!canType && !page.canType()) page.stopTyping();
  }, [page, canType]);
  const showsMenu = traits.showsMenu(tab);
  useEffect(() => {
    if (!showsMenu) page.menuEdit.end();
  }, [page, showsMenu]);
  const heading = {
    title: place.name,
    number: info.number,
    wedged: info.wedged,
    onHeadingPress: view.onShowInfo,
  };
  return (
    <>
      {/* Who arranged a counter also chose where the order is named. */}
      <RegisterBar
        {...(isArranged ? { title: place.name } : heading)}
        people={order.people}
        floorName={place.floorName}
      />
      <Layout {...{ page, view, wide, tab }} layout={ownLayout} />
      {failure !== null && <Failure text={failure} onClose={page.forgetFailure} />}
      {clearing.dialog}
      <SubmitDialog
        {...view}
        visible={state.dialog?.kind === 'submit'}
        onDismiss={page.closeDialog}
        onConfirm={(choice) => {
          if (page.takeAnswer()) view.onSubmit(choice);
        }}
        onSendCourse={(courseItemId) => {
          if (page.takeAnswer()) view.onSendCourse(courseItemId);
        }}
      />
    </>
  );
}

interface LayoutProps extends Pick<OpenRegisterProps, 'page' | 'wide'> {
  view: RegisterViewProps;
  layout: RegisterLayout | null;
  tab: string;
}

function Layout({ page, view, layout, wide, tab }: LayoutProps) {
  const tabs = { tab, onTabChange: page.showTab };
  if (layout === null) return wide ? <LayoutWide {...view} /> : <LayoutNarrow {...view} {...tabs} />;
  const arranged = {
    ...view,
    layout,
    renderCourses: (variant: 'column' | 'strip') => <RegisterCourses page={page} variant={variant} />,
  };
  return wide ? <LayoutGrid {...arranged} /> : <LayoutNarrowConfigured {...arranged} {...tabs} />;
}

/**
 * Lies over the page: pushed down by it, another product would come under a fast finger. A tap on it is enough to see again
 * what it covers.
 */
function Failure({ text, onClose }: { text: string; onClose: () => void }) {
  const shield = useDoubleTapShield(text, null);
  return (
    <PosPressable accessible={false} pressedVeil={false} onPress={onClose} style={[styles.cover, shield]}>
      <View accessibilityRole="alert" style={styles.failure}>
        <PosText tone="danger" style={styles.text}>
          {text}
        </PosText>
        <PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onClose} />
      </View>
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  unavailable: { flex: 1, padding: spacing.md },
  cover: { position: 'absolute', top: 0, left: 0, right: 0, backgroundColor: colors.surface, ...floatShadow.bar },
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

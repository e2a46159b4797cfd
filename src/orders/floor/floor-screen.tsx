import { useFocusEffect, useIsFocused } from '@react-navigation/native';
import { useLayoutEffect, useMemo, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { Row } from '../../ui/kit/layout/row';
import { useObserved } from '../../ui/kit/observed';
import { useIsLow, useIsWide } from '../../ui/kit/screen-class';
import { closedWindows } from '../../ui/kit/surfaces/closed-windows';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { SegmentedTabs } from '../../ui/pages/segmented-tabs';
import { reservationsLabel } from '../reservations/reservation-texts';
import { ReservationsBarButton } from '../reservations/reservations-bar-button';
import { FloorDialogs } from './floor-dialogs';
import { FloorPage } from './floor-page';
import { OpenTables } from './open-tables';
import { FloorCanvas } from './plan/floor-canvas';
import { activeTab, floorTabs, planShapes } from './plan/floor-plan';
import { useFloorReservations } from './use-floor-reservations';

/** The tables of the location, floor by floor. */
export function FloorScreen() {
  const { db, engine, locationId } = useTill();
  const navigation = usePosNavigation();
  const [page] = useState(
    () => new FloorPage(db, engine, locationId, (orderId) => navigation.navigate('Register', { orderId })),
  );
  useFocusEffect(page.comeToFront);
  const state = useObserved(page.state);
  const { floor, failure } = state;
  const wide = useIsWide();
  // A phone on its side has no height for a footer.
  const counterInBar = useIsLow() || wide;
  const online = useSyncExternalStore(engine.subscribe, () => engine.status().online);
  const { reservations, bookings } = useFloorReservations(floor, online);
  const entryInBar = floor.canReadReservations && !wide;
  useLayoutEffect(() => {
    const headerRight = () => <ReservationsBarButton onPress={page.showReservations} />;
    navigation.setOptions({ headerRight: entryInBar ? headerRight : undefined });
  }, [navigation, page, entryInBar]);
  // The second half of a double tap that led here, or closed a window over it, must seat nobody.
  const shield = useDoubleTapShield(`${useIsFocused()} after ${useObserved(closedWindows)} windows`, null);

  const tabs = floorTabs(floor.floors, floor.tables);
  const tabId = activeTab(tabs, state.tabId);
  const shapes = useMemo(() => planShapes(floor, tabId, bookings), [floor, tabId, bookings]);
  const tabStrip = tabs.length > 0 && (
    <SegmentedTabs tabs={tabs} value={tabId ?? ''} onChange={page.showTab} fill={!counterInBar} />
  );
  const counter = <PosButton label="Al banco" variant="outlined" color="neutral" onPress={page.showCounter} />;
  return (
    <Screen belowBar style={shield}>
      {!floor.canWrite && (
        <PosText tone="muted" style={styles.line}>
          Sola lettura: ti manca il permesso order.write.
        </PosText>
      )}
      <View style={styles.bar}>
        {tabStrip}
        {counterInBar && (
          <Row>
            {wide && floor.canReadReservations && (
              <PosButton
                label={reservationsLabel(reservations)}
                leadingIcon="calendar"
                variant="outlined"
                color="neutral"
                onPress={page.showReservations}
              />
            )}
            {counter}
          </Row>
        )}
      </View>
      <View style={styles.room}>
        <View style={styles.plan}>
          <FloorCanvas
            shapes={shapes}
            scaled={!wide}
            legend={wide}
            emptyLabel={floor.withoutTables ? NO_TABLES[floor.withoutTables] : 'Questo piano non ha tavoli disegnati.'}
            onPressShape={page.pressTable}
            onLongPressShape={floor.canWrite ? page.holdTable : undefined}
          />
          {failure !== null && (
            <PosText accessibilityRole="alert" tone="danger" style={styles.line}>
              {failure}
            </PosText>
          )}
        </View>
        {wide && (
          <View style={styles.side}>
            <OpenTables
              floor={floor}
              onOpen={page.openRegister}
              onLongPress={floor.canWrite ? page.askToCancel : undefined}
            />
          </View>
        )}
      </View>
      {!counterInBar && <View style={styles.footer}>{counter}</View>}
      <FloorDialogs page={page} state={state} online={online} reservations={reservations} />
    </Screen>
  );
}

const NO_TABLES = {
  notHereYet: 'Il catalogo di questa sede non è ancora arrivato: serve un giro con la rete accesa.',
  noneDrawn: 'In questa sede non ci sono ancora tavoli: si aggiungono da Sala, sull’amministrazione.',
};
const SIDE_DP = 340;

const styles = StyleSheet.create({
  line: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
  bar: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    gap: spacing.md,
    paddingHorizontal: spacing.sm,
    paddingBottom: spacing.sm,
  },
  room: { flex: 1, flexDirection: 'row' },
  plan: { flex: 1 },
  side: { width: SIDE_DP, borderLeftWidth: stroke.thin, borderLeftColor: colors.hairline },
  footer: { padding: spacing.sm, borderTopWidth: stroke.thin, borderTopColor: colors.hairline },
});

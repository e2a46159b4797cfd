import { useFocusEffect, useIsFocused } from '@react-navigation/native';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { LocalDb } from '../../store/local-db';
import type { SyncEngine } from '../../sync/engine/sync-engine';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useDoubleTapShield } from '../../ui/kit/double-tap-shield';
import { useObserved } from '../../ui/kit/observed';
import { useIsWide } from '../../ui/kit/screen-class';
import { closedWindows } from '../../ui/kit/surfaces/closed-windows';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import { SegmentedTabs } from '../../ui/pages/segmented-tabs';
import { FloorCanvas } from './floor-canvas';
import { FloorDialogs } from './floor-dialogs';
import { FloorPage } from './floor-page';
import { activeTab, floorTabs, planShapes } from './floor-plan';
import { OpenTables } from './open-tables';

export interface FloorScreenProps {
  db: LocalDb;
  engine: Pick<SyncEngine, 'kick'>;
  locationId: string;
}

/** The tables of the location, floor by floor. */
export function FloorScreen({ db, engine, locationId }: FloorScreenProps) {
  const navigation = usePosNavigation();
  const [page] = useState(
    () => new FloorPage(db, engine, locationId, (orderId) => navigation.navigate('Register', { orderId })),
  );
  useEffect(() => page.follow(), [page]);
  useFocusEffect(page.comeToFront);
  const state = useObserved(page.state);
  const { floor, failure } = state;
  const wide = useIsWide();
  // The second half of a double tap that led here, or closed a window over it, must seat nobody.
  const shield = useDoubleTapShield(`${useIsFocused()} after ${useObserved(closedWindows)} windows`, null);

  const tabs = floorTabs(floor.floors, floor.tables);
  const tabId = activeTab(tabs, state.tabId);
  const shapes = useMemo(() => planShapes(floor, tabId), [floor, tabId]);
  const tabStrip = tabs.length > 0 && (
    <SegmentedTabs tabs={tabs} value={tabId ?? ''} onChange={page.showTab} fill={!wide} />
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
        {wide && counter}
      </View>
      <View style={styles.room}>
        <View style={styles.plan}>
          <FloorCanvas
            shapes={shapes}
            scaled={!wide}
            legend={wide}
            emptyLabel={floor.catalogueMissing ? NOT_HERE_YET : 'Questo piano non ha tavoli disegnati.'}
            onPressShape={page.pressTable}
          />
          {failure !== null && (
            <PosText accessibilityRole="alert" tone="danger" style={styles.line}>
              {failure}
            </PosText>
          )}
        </View>
        {wide && (
          <View style={styles.side}>
            <OpenTables floor={floor} onOpen={page.openRegister} />
          </View>
        )}
      </View>
      {!wide && <View style={styles.footer}>{counter}</View>}
      <FloorDialogs page={page} state={state} />
    </Screen>
  );
}

const NOT_HERE_YET = 'Il catalogo di questa sede non è ancora arrivato: serve un giro con la rete accesa.';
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

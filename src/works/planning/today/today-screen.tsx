import { memo, useEffect, useMemo, useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet, View } from 'react-native';
import { useTillAccounts } from '../../../accounts/session/linked-accounts/till-accounts';
import type { PermissionKey } from '../../../domain/permission-keys';
import { houseNow } from '../../../store/server-clock';
import { useMovedRowsShield } from '../../../ui/kit/double-tap-shield';
import { CONTENT_COLUMN_DP } from '../../../ui/kit/sizes';
import { colors, spacing } from '../../../ui/kit/theme';
import { useStored } from '../../../ui/use-stored';
import { useTill } from '../../../ui/navigation/till';
import { requestFieldWorksPull } from '../../data/pull/field-works-loop';
import { readToday } from '../../data/today/read-today';
import type { TodayStop } from '../../data/today/today-view';
import { CREATE_CLEARANCE_DP } from '../home/create-button';
import { useToday } from '../home/use-today';
import { AssetsCard } from './assets-card';
import { CloseCard } from './close-card';
import { mapStopOf } from './map-stops';
import { NothingToday } from './nothing-today';
import { RouteMap } from './route-map';
import { StopCard } from './stop-card';

interface TodayScreenProps {
  timeZone: string;
  customerNames: ReadonlyMap<string, string>;
  permissions: readonly PermissionKey[];
  /** Another one each time that somebody comes back to the page. */
  returns: number;
  onOpenWork: (workId: string) => void;
}

const REFRESHING_MS = 1200;

/** The technician's day, as the device knows it: it looks the same without a network. */
export const TodayScreen = memo(function TodayScreen({
  timeZone,
  customerNames,
  permissions,
  returns,
  onOpenWork,
}: TodayScreenProps) {
  const { locationId } = useTill();
  const userId = useTillAccounts().active?.userId ?? null;
  const { now, view } = useStored(
    (db) => {
      const now = houseNow();
      return { now, view: readToday(db, { locationId, userId }, timeZone, now) };
    },
    [locationId, userId, timeZone, useToday(timeZone)],
  );
  const { overdue, route } = view;

  const [pulls, setPulls] = useState(0);
  const [refreshing, setRefreshing] = useState(false);
  useEffect(() => {
    if (!refreshing) return;
    const timer = setTimeout(() => setRefreshing(false), REFRESHING_MS);
    return () => clearTimeout(timer);
  }, [refreshing]);
  const refresh = () => {
    setRefreshing(true);
    setPulls((before) => before + 1);
    requestFieldWorksPull();
  };

  // The office plans while somebody is looking for the next stop.
  const shieldOf = useMovedRowsShield([...overdue.works, ...route].map(({ work }) => work.id));
  const shared = { customerNames, timeZone, onOpenWork, shieldOf };
  return (
    <ScrollView
      contentContainerStyle={styles.column}
      refreshControl={<RefreshControl colors={[colors.primary]} refreshing={refreshing} onRefresh={refresh} />}
    >
      {overdue.works.length > 0 && <CloseCard {...shared} {...{ overdue, now }} />}
      {!overdue.blocked && <Route {...shared} route={route} />}
      <AssetsCard permissions={permissions} reloadToken={pulls + returns} />
    </ScrollView>
  );
});

interface RouteProps extends Pick<TodayScreenProps, 'customerNames' | 'timeZone' | 'onOpenWork'> {
  route: readonly TodayStop[];
  shieldOf: ReturnType<typeof useMovedRowsShield>;
}

function Route({ route, customerNames, timeZone, onOpenWork, shieldOf }: RouteProps) {
  const stops = useMemo(() => route.map(mapStopOf), [route]);
  if (route.length === 0) return <NothingToday />;
  return (
    <>
      <RouteMap stops={stops} onSelectStop={onOpenWork} />
      {route.map((stop) => (
        <View key={stop.work.id} style={shieldOf(stop.work.id)}>
          <StopCard
            customer={customerNames.get(stop.work.customerId ?? '')}
            onPress={() => onOpenWork(stop.work.id)}
            {...{ stop, timeZone }}
          />
        </View>
      ))}
    </>
  );
}

const styles = StyleSheet.create({
  column: {
    width: '100%',
    maxWidth: CONTENT_COLUMN_DP,
    alignSelf: 'center',
    gap: spacing.md,
    padding: spacing.md,
    paddingBottom: CREATE_CLEARANCE_DP,
  },
});

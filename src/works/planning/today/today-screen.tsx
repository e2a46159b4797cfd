import { memo, useEffect, useMemo, useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet } from 'react-native';
import type { PermissionKey } from '../../../domain/permission-keys';
import { houseNow } from '../../../store/server-clock';
import { CONTENT_COLUMN_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../ui/kit/theme';
import { useDeviceRead } from '../../data/on-device/use-device-read';
import { requestFieldWorksPull } from '../../data/pull/field-works-loop';
import { readToday } from '../../data/today/read-today';
import type { TodayStop } from '../../data/today/today-view';
import { CREATE_CLEARANCE_DP } from '../home/create-button';
import { useToday } from '../home/use-today';
import { AssetsCard } from './assets-card';
import { CloseCard } from './close-card';
import { mapStopOf } from './map-stops';
import { RouteMap } from './route-map';
import { StopCard } from './stop-card';

interface TodayScreenProps {
  locationId: string;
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
  locationId,
  timeZone,
  customerNames,
  permissions,
  returns,
  onOpenWork,
}: TodayScreenProps) {
  const { now, view } = useDeviceRead(
    (db) => {
      const now = houseNow();
      return { now, view: readToday(db, locationId, timeZone, now) };
    },
    [locationId, timeZone, useToday(timeZone)],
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

  const shared = { customerNames, timeZone, onOpenWork };
  return (
    <ScrollView
      contentContainerStyle={styles.column}
      refreshControl={<RefreshControl colors={[colors.primary]} refreshing={refreshing} onRefresh={refresh} />}
    >
      {overdue.works.length > 0 && <CloseCard {...shared} {...{ overdue, now }} />}
      {!overdue.blocked && <Route {...shared} route={route} />}
      <AssetsCard {...{ locationId, permissions }} reloadToken={pulls + returns} />
    </ScrollView>
  );
});

interface RouteProps extends Pick<TodayScreenProps, 'customerNames' | 'timeZone' | 'onOpenWork'> {
  route: readonly TodayStop[];
}

function Route({ route, customerNames, timeZone, onOpenWork }: RouteProps) {
  const stops = useMemo(() => route.map(mapStopOf), [route]);
  if (route.length === 0) {
    return (
      <PosText tone="muted" style={styles.nothing}>
        Niente in programma per oggi.
      </PosText>
    );
  }
  return (
    <>
      <RouteMap stops={stops} onSelectStop={onOpenWork} />
      {route.map((stop) => (
        <StopCard
          key={stop.work.id}
          customer={customerNames.get(stop.work.customerId ?? '')}
          onPress={() => onOpenWork(stop.work.id)}
          {...{ stop, timeZone }}
        />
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
  nothing: { padding: spacing.lg, textAlign: 'center' },
});

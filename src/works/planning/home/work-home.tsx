import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { workCapabilities } from '../../../domain/works/capabilities';
import type { WorkCreateAction } from '../../../domain/works/lists/create-action';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { useIsLow } from '../../../ui/kit/screen-class';
import { Screen } from '../../../ui/kit/surfaces/screen';
import { usePosNavigation } from '../../../ui/navigation/use-pos-navigation';
import { useDebouncedValue } from '../../../ui/remote/use-debounced-value';
import { useTill } from '../../../ui/navigation/till';
import { useStored } from '../../../ui/use-stored';
import { useMyCustomers } from '../../data/online/use-my-customers';
import { useKeepCustomers } from '../../data/online/use-work-customers';
import { readWorkCustomers } from '../../data/store/work-customers';
import { CalendarScreen } from '../calendar/calendar-screen';
import { useOnReturn } from '../form/page/use-on-return';
import { WorkList } from '../list/work-list';
import type { TillWorkEnv } from '../routes/till-work-env';
import { TodayScreen } from '../today/today-screen';
import { CreateButton } from './create-button';
import { CreateChoiceDialog, type CreatedKind } from './create-choice-dialog';
import { dayNow, useToday } from './use-today';
import { canChooseKind, createActionFor, effectiveKind, INITIAL_VIEW_FILTER } from './view-filter';
import { WorkToolbar, type HomeTab } from './work-toolbar';

const SEARCH_DELAY_MS = 300;

const CREATE_LABELS: Record<Exclude<WorkCreateAction, 'none'>, string> = {
  create_intervention: 'Nuovo intervento',
  create_task: 'Nuova mansione',
  ask: 'Nuovo',
};

/** The works of a location: the technician's day, and what the cloud knows as a calendar and as a list. */
export function WorkHome({ timeZone, permissions }: TillWorkEnv) {
  const { locationId } = useTill();
  const navigation = usePosNavigation();
  const caps = useMemo(() => workCapabilities(permissions), [permissions]);
  const today = useToday(timeZone);
  const [tab, setTab] = useState<HomeTab>('today');
  const [shown, setShown] = useState<readonly HomeTab[]>(['today']);
  const [chosen, setChosen] = useState(INITIAL_VIEW_FILTER);
  const [reloadToken, setReloadToken] = useState(0);
  const [isAsking, setAsking] = useState(false);
  const calendarDay = useRef<string>(undefined);
  const onDay = useCallback((day: string | undefined) => void (calendarDay.current = day), []);

  const { choice, day } = chosen;
  const kind = effectiveKind(chosen.kind, caps);
  const search = useDebouncedValue(chosen.search, SEARCH_DELAY_MS);
  const listFilter = useMemo(() => ({ search, choice, kind, day }), [search, choice, kind, day]);
  const calendarFilter = useMemo(() => ({ search, choice, kind, day: 'all' as const }), [search, choice, kind]);

  const customers = useMyCustomers(locationId, '', caps.officeCustomers, false, caps.readInterventions);
  const told = customers.state.status === 'ready' ? customers.state.data : null;
  // In a cellar the device still knows whom its works are for.
  const kept = useStored((db) => readWorkCustomers(db, locationId), [locationId]);
  // The office's list comes without their addresses.
  useKeepCustomers(locationId, caps.officeCustomers ? null : told, kept);
  const customerNames = useMemo(
    () => new Map([...kept, ...(told ?? [])].map(({ id, displayName }) => [id, displayName])),
    [kept, told],
  );

  useOnReturn(() => {
    setReloadToken((before) => before + 1);
    if (caps.readInterventions) void customers.refetch();
  });

  const title = caps.readTasks && !caps.readInterventions ? 'Mansionario' : undefined;
  useEffect(() => navigation.setOptions({ title }), [navigation, title]);

  const onOpenWork = useCallback((workId: string) => navigation.navigate('WorkDetail', { workId }), [navigation]);
  const create = (created: CreatedKind) => {
    setAsking(false);
    const day = tab === 'calendar' ? calendarDay.current : undefined;
    // Nobody goes to a work of yesterday, which a page that was left open overnight still shows as today.
    const isToCome = day !== undefined && day >= dayNow(timeZone);
    navigation.navigate('WorkCreate', { ...(created === 'task' && { kind: created }), ...(isToCome && { day }) });
  };
  const action = createActionFor(kind, caps);
  const onCreate = () =>
    action === 'ask' ? setAsking(true) : create(action === 'create_task' ? 'task' : 'intervention');

  const createLabel = action === 'none' ? null : CREATE_LABELS[action];
  const isLow = useIsLow();
  const place = { timeZone, customerNames, onOpenWork };
  const page = (id: HomeTab) => [styles.tab, id !== tab && styles.hidden];
  return (
    <Screen belowBar>
      <WorkToolbar
        {...{ tab, timeZone, reloadToken }}
        filter={{ ...chosen, kind }}
        onFilter={(change) => setChosen((before) => ({ ...before, ...change }))}
        kindChoosable={canChooseKind(caps)}
        create={isLow && createLabel && <PosButton label={createLabel} leadingIcon="plus" onPress={onCreate} />}
        onTab={(next) => {
          setTab(next);
          setShown((before) => (before.includes(next) ? before : [...before, next]));
        }}
      />
      <View style={styles.tabs}>
        <View style={page('today')}>
          <TodayScreen {...place} permissions={permissions} returns={reloadToken} />
        </View>
        {shown.includes('calendar') && (
          <View style={page('calendar')}>
            <CalendarScreen
              {...place}
              {...{ reloadToken, onDay }}
              filter={calendarFilter}
              active={tab === 'calendar'}
            />
          </View>
        )}
        {shown.includes('list') && (
          <View style={page('list')}>
            <WorkList {...place} {...{ today, reloadToken }} filter={listFilter} active={tab === 'list'} />
          </View>
        )}
        {!isLow && createLabel && <CreateButton label={createLabel} onPress={onCreate} />}
      </View>
      {isAsking && <CreateChoiceDialog onPick={create} onClose={() => setAsking(false)} />}
    </Screen>
  );
}

const styles = StyleSheet.create({
  tabs: { flex: 1 },
  tab: { flex: 1 },
  hidden: { display: 'none' },
});

import { memo, useCallback, useDeferredValue, useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { weekDays } from '../../../domain/works/times/calendar-days';
import { useIsPhone } from '../../../ui/kit/screen-class';
import { DetailScreen } from '../../../ui/pages/detail/detail-screen';
import { ErrorState, LoadingState } from '../../../ui/remote/read-states';
import { CREATE_CLEARANCE_DP } from '../home/create-button';
import { useShownWorks } from '../home/use-shown-works';
import { useToday } from '../home/use-today';
import { calendarFormState, type WorkViewFilter } from '../home/view-filter';
import { AgendaView, DayAgenda } from './agenda';
import {
  afterDayPress,
  dayInSight,
  readRange,
  stepped,
  type CalendarState,
  type DayPressSource,
} from './calendar-state';
import { CalendarTop } from './calendar-top';
import { MonthCard } from './month-card';
import { MonthGrid } from './month-grid';
import type { PlannedWorks } from './planned-works';
import { groupByDay } from './time-grid';
import { TimeGrid } from './time-grid-view';

interface CalendarScreenProps extends Pick<PlannedWorks, 'timeZone' | 'customerNames' | 'onOpenWork'> {
  filter: WorkViewFilter;
  reloadToken: number;
  active: boolean;
  /** Told the day that somebody sees chosen. */
  onDay: (day: string | undefined) => void;
}

/** The cloud's works of a location, by day. */
export const CalendarScreen = memo(function CalendarScreen({
  filter,
  reloadToken,
  active,
  onDay,
  ...shared
}: CalendarScreenProps) {
  const { timeZone } = shared;
  const today = useToday(timeZone);
  const [state, setState] = useState<CalendarState>({ view: 'month', selected: today });
  const isPhone = useIsPhone();
  const day = dayInSight(state, isPhone);
  useEffect(() => onDay(day), [onDay, day]);
  const { state: answer, refetch } = useShownWorks({
    timeZone,
    active,
    reloadToken,
    filter: calendarFormState(filter, readRange(state.selected)),
    kind: filter.kind,
  });
  // Whoever goes on typing, or to another view, doesn't wait until the last one is drawn.
  const read = useDeferredValue(answer);
  const shown = useDeferredValue(state);
  const works = read.status === 'ready' ? read.data : null;
  const { from, to } = readRange(shown.selected);
  const byDay = useMemo(() => works && groupByDay(works, timeZone, { from, to }), [works, timeZone, from, to]);

  const steps = useMemo(
    () => ({
      onStep: (by: 1 | -1) => setState((before) => stepped(before, by)),
      onToday: () => setState(({ view }) => ({ view, selected: today })),
    }),
    [today],
  );
  return (
    <DetailScreen
      top={<CalendarTop {...steps} state={state} onView={(view) => setState(({ selected }) => ({ view, selected }))} />}
    >
      {read.status === 'error' && <ErrorState error={read.error} onRetry={() => void refetch()} />}
      {read.status === 'loading' && <LoadingState />}
      {byDay && <Days {...shared} {...steps} {...{ setState, today, byDay }} state={shown} />}
      {isPhone && <View style={styles.clearance} />}
    </DetailScreen>
  );
});

interface DaysProps extends Omit<PlannedWorks, 'selected'> {
  state: CalendarState;
  setState: (change: (before: CalendarState) => CalendarState) => void;
  onStep: (by: 1 | -1) => void;
  onToday: () => void;
}

const Days = memo(function Days({ state: { view, selected }, setState, onStep, onToday, ...shared }: DaysProps) {
  const isPhone = useIsPhone();
  const pressed = (source: DayPressSource) => (day: string) => setState((before) => afterDayPress(source, before, day));
  // Both months draw a cell anew when this changes.
  const onMonthDay = useCallback(
    (day: string) => setState((before) => afterDayPress(isPhone ? 'side-card' : 'month-grid', before, day)),
    [setState, isPhone],
  );
  const planned = { ...shared, selected };
  if (view === 'agenda') return <AgendaView {...planned} onPressDay={pressed('agenda-title')} />;
  if (view === 'day') return <TimeGrid {...shared} days={[selected]} showCustomer />;
  if (view === 'week') {
    return <TimeGrid {...shared} days={weekDays(selected)} onPressDay={pressed('week-header')} />;
  }
  if (!isPhone) return <MonthGrid {...planned} onPressDay={onMonthDay} />;
  return (
    <>
      <MonthCard {...planned} {...{ onStep, onToday }} onSelect={onMonthDay} />
      <DayAgenda {...planned} />
    </>
  );
});

const styles = StyleSheet.create({ clearance: { height: CREATE_CLEARANCE_DP } });

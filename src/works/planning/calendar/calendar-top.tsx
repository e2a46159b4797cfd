import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { useIsPhone } from '../../../ui/kit/screen-class';
import { spacing } from '../../../ui/kit/theme';
import { SegmentedTabs } from '../../../ui/pages/segmented-tabs';
import { BackToToday } from './back-to-today';
import { calendarTitle, type CalendarState, type CalendarView } from './calendar-state';

const VIEWS: readonly { id: CalendarView; label: string }[] = [
  { id: 'month', label: 'Mese' },
  { id: 'week', label: 'Settimana' },
  { id: 'day', label: 'Giorno' },
  { id: 'agenda', label: 'Agenda' },
];

interface CalendarTopProps {
  state: CalendarState;
  onStep: (by: 1 | -1) => void;
  onToday: () => void;
  onView: (view: CalendarView) => void;
}

export function CalendarTop({ state, onStep, onToday, onView }: CalendarTopProps) {
  const isPhone = useIsPhone();
  const views = (
    <SegmentedTabs tabs={VIEWS} value={state.view} onChange={(id) => onView(id as CalendarView)} fill={isPhone} />
  );
  const steps = (
    <View style={styles.row}>
      <PosIconButton icon="chevron-left" label="Precedente" onPress={() => onStep(-1)} />
      <PosButton label="Oggi" color="neutral" variant="outlined" onPress={onToday} />
      <PosIconButton icon="chevron-right" label="Successivo" onPress={() => onStep(1)} />
      <BackToToday title={calendarTitle(state)} onPress={onToday} />
      {!isPhone && views}
    </View>
  );
  if (!isPhone) return steps;
  return (
    <View style={styles.column}>
      {/* The phone's month brings its own title and arrows. */}
      {state.view !== 'month' && steps}
      {views}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  column: { alignSelf: 'stretch', gap: spacing.sm },
});

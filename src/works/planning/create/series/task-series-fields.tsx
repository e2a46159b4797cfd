import { StyleSheet, View } from 'react-native';
import { RecurrenceEndMode, RecurrenceFrequency } from '../../../../api/schema-enums';
import { addMonths } from '../../../../domain/works/times/calendar-days';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { Stack } from '../../../../ui/kit/layout/stack';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';
import { SegmentedTabs } from '../../../../ui/pages/segmented-tabs';
import { Field } from '../../form/field';
import { DayField } from './day-field';
import type { TaskDraft } from './task-input';
import { seriesSummary, type TaskSeriesDraft } from './task-series';
import { taskSeriesBlockedReason, type TaskSeriesState } from './use-task-series';

interface TaskSeriesFieldsProps {
  draft: TaskDraft;
  repeats: boolean;
  onRepeats: (repeats: boolean) => void;
  series: TaskSeriesDraft;
  onSeries: (series: TaskSeriesDraft) => void;
  taskSeries: TaskSeriesState;
  timeZone: string;
}

const HOW_OFTEN = [
  { id: 'once', label: 'Una volta' },
  { id: 'repeats', label: 'Si ripete' },
];

const FREQUENCIES = [
  { id: RecurrenceFrequency.Daily, label: 'Giorni' },
  { id: RecurrenceFrequency.Weekly, label: 'Settimane' },
  { id: RecurrenceFrequency.Monthly, label: 'Mesi' },
];

const END_MODES = [
  { id: RecurrenceEndMode.Count, label: 'Per un numero di volte' },
  { id: RecurrenceEndMode.Date, label: 'Fino al' },
];

export function TaskSeriesFields(fields: TaskSeriesFieldsProps) {
  const { draft, repeats, onRepeats, series, onSeries, taskSeries, timeZone } = fields;
  const aYearOn = draft.start && addMonths(draft.start.day, 12);

  function chooseEnd(endMode: RecurrenceEndMode): void {
    const endDate = endMode === 'date' ? series.endDate || (aYearOn ?? '') : series.endDate;
    onSeries({ ...series, endMode, endDate });
  }

  return (
    <Stack gap="md">
      <SegmentedTabs
        fill
        tabs={HOW_OFTEN}
        value={repeats ? 'repeats' : 'once'}
        onChange={(id) => onRepeats(id === 'repeats')}
      />
      {repeats && (
        <>
          <View style={styles.every}>
            <NumberField
              label="Ogni"
              value={series.interval}
              onChange={(interval) => onSeries({ ...series, interval })}
            />
            <View style={styles.unit}>
              <SegmentedTabs
                fill
                tabs={FREQUENCIES}
                value={series.frequency}
                onChange={(id) => onSeries({ ...series, frequency: id as RecurrenceFrequency })}
              />
            </View>
          </View>
          <SegmentedTabs
            fill
            tabs={END_MODES}
            value={series.endMode}
            onChange={(id) => chooseEnd(id as RecurrenceEndMode)}
          />
          {series.endMode === 'count' && (
            <NumberField
              label="Numero di volte"
              value={series.count}
              onChange={(count) => onSeries({ ...series, count })}
            />
          )}
          {series.endMode === 'date' && series.endDate !== '' && (
            <DayField
              label="Ultimo giorno"
              value={series.endDate}
              onChange={(endDate) => onSeries({ ...series, endDate })}
            />
          )}
          {series.endMode === 'date' && series.endDate === '' && (
            <LastDayToChoose proposed={aYearOn} onPick={(endDate) => onSeries({ ...series, endDate })} />
          )}
          <PosText tone={taskSeries.ready ? 'default' : 'muted'}>
            {taskSeriesBlockedReason(taskSeries) ?? seriesSummary(taskSeries.dates ?? [], timeZone)}
          </PosText>
        </>
      )}
    </Stack>
  );
}

function LastDayToChoose({ proposed, onPick }: { proposed: string | null; onPick: (day: string) => void }) {
  if (proposed === null) {
    return <PosText tone="muted">Scegli prima l'inizio: l'ultimo giorno parte da lì.</PosText>;
  }
  return <PosButton label="Ultimo giorno" variant="outlined" color="neutral" onPress={() => onPick(proposed)} />;
}

interface NumberFieldProps {
  label: string;
  value: string;
  onChange: (text: string) => void;
}

function NumberField({ label, value, onChange }: NumberFieldProps) {
  return (
    <Field label={label}>
      <PosTextInput
        accessibilityLabel={label}
        keyboardType="number-pad"
        value={value}
        onChangeText={onChange}
        style={styles.number}
      />
    </Field>
  );
}

const styles = StyleSheet.create({
  every: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end', gap: spacing.md },
  // On a phone the units take a line of their own: none may be cut.
  unit: { flex: 1, minWidth: 260 },
  number: { width: 96 },
});

import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { WorkListItem } from '../../../api/operations/works/works';
import { joined } from '../../../domain/joined';
import { longDayLabel } from '../../../domain/works/labels/day-labels';
import { workTitle } from '../../../domain/works/labels/work-labels';
import { weekDays } from '../../../domain/works/times/calendar-days';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, spacing, stroke } from '../../../ui/kit/theme';
import { DetailCard } from '../../../ui/pages/detail/detail-card';
import { presentationOf } from '../../status/status-presentation';
import { NO_WORKS, type PlannedWorks } from './planned-works';
import { dayTimeLabel, dayTimeOf } from './time-of-work';
import { useOneByOne } from './use-one-by-one';

/** The days of the week that have works. */
export function AgendaView({ onPressDay, ...planned }: PlannedWorks & { onPressDay: (day: string) => void }) {
  const days = weekDays(planned.selected).filter((day) => planned.byDay.has(day));
  const drawn = useOneByOne(days.length);
  if (days.length === 0) {
    return (
      <DetailCard>
        <PosText tone="muted">Nessun intervento in questa settimana.</PosText>
      </DetailCard>
    );
  }
  return days.slice(0, drawn).map((day) => (
    <DetailCard key={day}>
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={headingOf(day, planned.today)}
        accessibilityHint="Apre il giorno"
        onPress={() => onPressDay(day)}
        style={styles.heading}
      >
        <DayHeading day={day} today={planned.today} />
      </PosPressable>
      <DayRows {...planned} day={day} />
    </DetailCard>
  ));
}

/** The works of the selected day. */
export function DayAgenda(planned: PlannedWorks) {
  const { selected, today, byDay } = planned;
  return (
    <DetailCard>
      <DayHeading day={selected} today={today} />
      {byDay.has(selected) ? (
        <DayRows {...planned} day={selected} />
      ) : (
        <PosText tone="muted">Nessun intervento in questo giorno.</PosText>
      )}
    </DetailCard>
  );
}

const headingOf = (day: string, today: string) => `${day === today ? 'Oggi · ' : ''}${longDayLabel(day)}`;

const DayHeading = ({ day, today }: { day: string; today: string }) => (
  <PosText
    variant="caption"
    weight="medium"
    tone="muted"
    accessibilityLabel={headingOf(day, today)}
    style={styles.headingText}
  >
    {headingOf(day, today)}
  </PosText>
);

function DayRows({ day, byDay, customerNames, timeZone, onOpenWork }: PlannedWorks & { day: string }) {
  return (
    <View>
      {(byDay.get(day) ?? NO_WORKS).map((work) => (
        <AgendaRow
          key={work.id}
          time={dayTimeLabel(dayTimeOf(work, day, timeZone))}
          customer={customerNames.get(work.customerId ?? '')}
          {...{ work, onOpenWork }}
        />
      ))}
    </View>
  );
}

interface AgendaRowProps extends Pick<PlannedWorks, 'onOpenWork'> {
  work: WorkListItem;
  time: string;
  customer: string | undefined;
}

const AgendaRow = memo(function AgendaRow({ work, time, customer, onOpenWork }: AgendaRowProps) {
  const who = work.kind === 'TASK' ? 'Mansione' : customer;
  const text = joined(' – ', who, workTitle(work), work.address?.city);
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={`${text}, ${time}`}
      onPress={() => onOpenWork(work.id)}
      style={styles.row}
    >
      <PosText weight="bold" style={styles.time}>
        {time}
      </PosText>
      <View style={[styles.dot, { backgroundColor: presentationOf(work.status).foreground }]} />
      <PosText numberOfLines={2} style={styles.text}>
        {text}
      </PosText>
    </PosPressable>
  );
});

const styles = StyleSheet.create({
  heading: { minHeight: MIN_TARGET_DP, justifyContent: 'center', marginVertical: -spacing.sm },
  headingText: { textTransform: 'uppercase', letterSpacing: 0.3 },
  row: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    borderTopWidth: stroke.thin,
    borderTopColor: colors.hairlineSoft,
  },
  time: { width: 112, fontVariant: ['tabular-nums'] },
  dot: { width: 10, height: 10, borderRadius: radius.full },
  text: { flex: 1 },
});

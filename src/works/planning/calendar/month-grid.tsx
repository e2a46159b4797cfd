import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { WorkListItem } from '../../../api/operations/works/works';
import { dayOfMonth, shortWeekday } from '../../../domain/works/labels/day-labels';
import { workTitle } from '../../../domain/works/labels/work-labels';
import { monthGrid, weekDays } from '../../../domain/works/times/calendar-days';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { useIsLow } from '../../../ui/kit/screen-class';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, shape, spacing, stroke } from '../../../ui/kit/theme';
import { presentationOf } from '../../status/status-presentation';
import { NO_WORKS, type WorksByDay } from './planned-works';
import { useOneByOne } from './use-one-by-one';

const TITLES_OF_A_DAY = 2;
const TITLES_OF_A_LOW_DAY = 1;

interface MonthGridProps {
  selected: string;
  today: string;
  byDay: WorksByDay;
  onPressDay: (day: string) => void;
}

/** A month with the first works of each day. */
export function MonthGrid({ selected, today, byDay, onPressDay }: MonthGridProps) {
  const weeks = monthGrid(selected);
  const drawn = useOneByOne(weeks.length);
  const isLow = useIsLow();
  return (
    <View style={styles.card}>
      <View style={styles.week}>
        {weekDays(selected).map((day) => (
          <PosText key={day} variant="caption" weight="medium" tone="muted" style={styles.weekday}>
            {shortWeekday(day).toUpperCase()}
          </PosText>
        ))}
      </View>
      {weeks.slice(0, drawn).map((week, index) => (
        <View key={index} style={styles.week}>
          {week.map((day, weekday) =>
            day ? (
              <MonthDay
                key={day}
                isToday={day === today}
                works={byDay.get(day) ?? NO_WORKS}
                {...{ day, isLow, onPressDay }}
              />
            ) : (
              <View key={weekday} style={[styles.cell, isLow && styles.lowCell, styles.outside]} />
            ),
          )}
        </View>
      ))}
    </View>
  );
}

interface MonthDayProps extends Pick<MonthGridProps, 'onPressDay'> {
  day: string;
  works: readonly WorkListItem[];
  isToday: boolean;
  isLow: boolean;
}

const MonthDay = memo(function MonthDay({ day, works, isToday, isLow, onPressDay }: MonthDayProps) {
  const number = dayOfMonth(day);
  const titles = isLow ? TITLES_OF_A_LOW_DAY : TITLES_OF_A_DAY;
  const more = works.length - titles;
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={works.length > 0 ? `${number}, ${works.length} interventi` : String(number)}
      accessibilityHint="Apre il giorno"
      onPress={() => onPressDay(day)}
      style={[styles.cell, isLow && styles.lowCell]}
    >
      <View style={[styles.number, isToday && styles.today]}>
        <PosText weight="medium" tone={isToday ? 'onAccent' : 'default'}>
          {number}
        </PosText>
      </View>
      {works.slice(0, titles).map((work) => {
        const { background, foreground } = presentationOf(work.status);
        return (
          <View key={work.id} style={[styles.chip, { backgroundColor: background }]}>
            <PosText variant="caption" numberOfLines={1} style={{ color: foreground }}>
              {workTitle(work)}
            </PosText>
          </View>
        );
      })}
      {more > 0 && (
        <PosText variant="caption" tone="muted">
          +{more}
        </PosText>
      )}
    </PosPressable>
  );
});

const styles = StyleSheet.create({
  card: {
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.card,
    backgroundColor: colors.surface,
    overflow: 'hidden',
  },
  week: { flexDirection: 'row' },
  weekday: { flex: 1, paddingVertical: spacing.sm, textAlign: 'center' },
  cell: {
    flex: 1,
    minWidth: 0,
    minHeight: 104,
    gap: 2,
    padding: spacing.xs,
    borderTopWidth: stroke.thin,
    borderLeftWidth: stroke.thin,
    borderColor: colors.hairlineSoft,
  },
  lowCell: { minHeight: MIN_TARGET_DP },
  outside: { backgroundColor: colors.canvas },
  number: { width: 30, height: 30, alignItems: 'center', justifyContent: 'center', borderRadius: radius.full },
  today: { backgroundColor: colors.primary },
  chip: { paddingHorizontal: spacing.xs, borderRadius: spacing.xs },
});

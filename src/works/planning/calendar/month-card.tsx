import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { dayOfMonth, monthTitle, weekdayLetter } from '../../../domain/works/labels/day-labels';
import { monthGrid, weekDays } from '../../../domain/works/times/calendar-days';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { Row } from '../../../ui/kit/layout/row';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, shape } from '../../../ui/kit/theme';
import { DetailCard } from '../../../ui/pages/detail/detail-card';
import { BackToToday } from './back-to-today';
import type { WorksByDay } from './planned-works';

interface MonthCardProps {
  selected: string;
  today: string;
  byDay: WorksByDay;
  onSelect: (day: string) => void;
  onToday: () => void;
  onStep: (by: 1 | -1) => void;
}

/** A phone's month: it says which days have works, and the works stand below it. */
export function MonthCard({ selected, today, byDay, onSelect, onToday, onStep }: MonthCardProps) {
  return (
    <DetailCard>
      <Row gap="xs" center>
        <BackToToday title={monthTitle(selected)} onPress={onToday} />
        <PosIconButton icon="chevron-left" label="Mese precedente" onPress={() => onStep(-1)} />
        <PosIconButton icon="chevron-right" label="Mese successivo" onPress={() => onStep(1)} />
      </Row>
      <Row gap="xs" center>
        {weekDays(selected).map((day) => (
          <PosText key={day} variant="caption" weight="medium" tone="muted" style={styles.letter}>
            {weekdayLetter(day)}
          </PosText>
        ))}
      </Row>
      {monthGrid(selected).map((week, index) => (
        <Row key={index} gap="xs" center>
          {week.map((day, weekday) =>
            day ? (
              <DayCell
                key={day}
                hasWorks={byDay.has(day)}
                isSelected={day === selected}
                isToday={day === today}
                {...{ day, onSelect }}
              />
            ) : (
              <View key={weekday} style={styles.cell} />
            ),
          )}
        </Row>
      ))}
    </DetailCard>
  );
}

interface DayCellProps extends Pick<MonthCardProps, 'onSelect'> {
  day: string;
  hasWorks: boolean;
  isSelected: boolean;
  isToday: boolean;
}

const DayCell = memo(function DayCell({ day, hasWorks, isSelected, isToday, onSelect }: DayCellProps) {
  const number = dayOfMonth(day);
  return (
    <PosPressable
      accessibilityRole="button"
      accessibilityLabel={hasWorks ? `${number}, con interventi` : String(number)}
      accessibilityState={{ selected: isSelected }}
      onPress={() => onSelect(day)}
      style={[styles.cell, isSelected && styles.selected]}
    >
      <PosText
        weight={isSelected || isToday ? 'bold' : 'regular'}
        tone={isSelected ? 'onAccent' : 'default'}
        style={isToday && !isSelected && styles.today}
      >
        {number}
      </PosText>
      <View style={[styles.dot, hasWorks && (isSelected ? styles.lightDot : styles.darkDot)]} />
    </PosPressable>
  );
});

const styles = StyleSheet.create({
  letter: { flex: 1, textAlign: 'center' },
  cell: { flex: 1, minHeight: MIN_TARGET_DP, alignItems: 'center', justifyContent: 'center', borderRadius: shape.tile },
  selected: { backgroundColor: colors.ink },
  today: { color: colors.primary },
  dot: { width: 5, height: 5, borderRadius: radius.full },
  darkDot: { backgroundColor: colors.primary },
  lightDot: { backgroundColor: colors.onAccent },
});

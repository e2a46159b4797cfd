import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { WorkListItem } from '../../../api/operations/works/works';
import { dayOfMonth, weekdayLetter } from '../../../domain/works/labels/day-labels';
import { workTitle } from '../../../domain/works/labels/work-labels';
import { PosPressable } from '../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius, spacing, stroke } from '../../../ui/kit/theme';
import { presentationOf } from '../../status/status-presentation';
import { assignLanes } from './lanes';
import { NowLine } from './now-line';
import { NO_WORKS, type PlannedWorks } from './planned-works';
import { blockPosition, gridHeight, HOUR_PX, hourRange } from './time-grid';
import { useOneByOne } from './use-one-by-one';

interface TimeGridProps extends Omit<PlannedWorks, 'selected'> {
  days: readonly string[];
  showCustomer?: boolean;
  /** Given for several days, which then each have their name above them. */
  onPressDay?: (day: string) => void;
}

/** "L 2" */
const columnLabel = (day: string) => `${weekdayLetter(day)} ${dayOfMonth(day)}`;

/** Days side by side, hour by hour. */
export function TimeGrid({ days, byDay, today, timeZone, onPressDay, ...blocks }: TimeGridProps) {
  const drawn = useOneByOne(days.length);
  const { startHour, endHour } = hourRange(
    days.flatMap((day) => byDay.get(day) ?? NO_WORKS),
    days,
    timeZone,
  );
  const hours = Array.from({ length: endHour - startHour + 1 }, (_, index) => startHour + index);
  return (
    <View>
      {onPressDay && (
        <View style={styles.heads}>
          {days.map((day) => (
            <PosPressable
              key={day}
              accessibilityRole="button"
              accessibilityLabel={columnLabel(day)}
              onPress={() => onPressDay(day)}
              style={styles.head}
            >
              <PosText
                variant="caption"
                weight="bold"
                tone="muted"
                numberOfLines={1}
                style={day === today && styles.today}
              >
                {columnLabel(day)}
              </PosText>
            </PosPressable>
          ))}
        </View>
      )}
      <View style={[styles.grid, { height: gridHeight(startHour, endHour) }]}>
        {hours.map((hour) => (
          <View key={hour} style={[styles.hour, { top: (hour - startHour) * HOUR_PX }]}>
            <PosText variant="caption" tone="muted" maxFontSizeMultiplier={1.2} style={styles.hourLabel}>
              {`${String(hour).padStart(2, '0')}:00`}
            </PosText>
            <View style={styles.line} />
          </View>
        ))}
        <View style={styles.columns}>
          {days.map((day, index) => (
            <DayColumn
              key={day}
              works={(index < drawn && byDay.get(day)) || NO_WORKS}
              {...{ day, timeZone, startHour, endHour, ...blocks }}
            />
          ))}
          {days.includes(today) && <NowLine {...{ today, timeZone, startHour, endHour }} />}
        </View>
      </View>
    </View>
  );
}

interface DayColumnProps extends Pick<TimeGridProps, 'timeZone' | 'customerNames' | 'showCustomer' | 'onOpenWork'> {
  day: string;
  works: readonly WorkListItem[];
  startHour: number;
  endHour: number;
}

const DayColumn = memo(function DayColumn({
  day,
  works,
  timeZone,
  startHour,
  endHour,
  showCustomer = false,
  customerNames,
  onOpenWork,
}: DayColumnProps) {
  const blocks = works.flatMap((work) => {
    const position = blockPosition(work, day, timeZone, { startHour, endHour });
    return position ? [{ work, ...position }] : [];
  });
  const lanes = assignLanes(blocks);
  return (
    <View style={styles.column}>
      {blocks.map(({ work, top, height }, index) => (
        <Block
          key={work.id}
          customer={showCustomer ? customerNames.get(work.customerId ?? '') : undefined}
          {...{ work, top, height, onOpenWork, ...lanes[index]! }}
        />
      ))}
    </View>
  );
});

interface BlockProps extends Pick<TimeGridProps, 'onOpenWork'> {
  work: WorkListItem;
  customer: string | undefined;
  top: number;
  height: number;
  lane: number;
  lanes: number;
}

const Block = memo(function Block({ work, customer, top, height, lane, lanes, onOpenWork }: BlockProps) {
  const title = workTitle(work);
  const { background, foreground } = presentationOf(work.status);
  const place = { top, height, left: `${(100 * lane) / lanes}%`, width: `${100 / lanes}%` } as const;
  return (
    <View style={[styles.place, place]}>
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={title}
        onPress={() => onOpenWork(work.id)}
        style={[styles.block, { backgroundColor: background }]}
      >
        <PosText variant="caption" weight="bold" numberOfLines={1} style={{ color: foreground }}>
          {title}
        </PosText>
        {customer && (
          <PosText variant="caption" numberOfLines={1} style={{ color: foreground }}>
            {customer}
          </PosText>
        )}
      </PosPressable>
    </View>
  );
});

const styles = StyleSheet.create({
  heads: { flexDirection: 'row', paddingLeft: MIN_TARGET_DP },
  head: { flex: 1, minHeight: MIN_TARGET_DP, alignItems: 'center', justifyContent: 'center' },
  today: { color: colors.primary },
  grid: { marginVertical: spacing.sm },
  hour: { position: 'absolute', left: 0, right: 0, flexDirection: 'row', alignItems: 'center', height: 0 },
  hourLabel: { width: MIN_TARGET_DP, fontVariant: ['tabular-nums'] },
  line: { flex: 1, height: stroke.thin, backgroundColor: colors.hairline },
  columns: { flex: 1, flexDirection: 'row', marginLeft: MIN_TARGET_DP },
  column: { flex: 1 },
  // The gap between neighbours belongs to the place, or lanes wouldn't add up to the day's width.
  place: { position: 'absolute', padding: 1, backgroundColor: colors.surface },
  block: { flex: 1, paddingHorizontal: spacing.xs, paddingVertical: 2, borderRadius: radius.sm, overflow: 'hidden' },
});

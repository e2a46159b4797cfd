import { StyleSheet, View } from 'react-native';
import { Tile } from '../../../ui/kit/controls/tile';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { useIsPhone } from '../../../ui/kit/screen-class';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import type { Schedule } from '../fulfillment-draft';
import { chooseDay, chooseMinute, chooseProgrammed, scheduleView, stepClock, type HouseClock } from './schedule';

interface TimePartProps {
  schedule: Schedule;
  clock: HouseClock;
  onChange(changes: Partial<Schedule>): void;
}

/** When the order is wanted. */
export function TimePart({ schedule, clock, onChange }: TimePartProps) {
  const isScheduled = schedule.scheduleMode === 'scheduled';
  return (
    <Stack>
      <PosText weight="medium">Quando</PosText>
      <Row wrap>
        <Choice label="Appena possibile" chosen={!isScheduled} onPress={() => onChange({ scheduleMode: 'asap' })} />
        <Choice label="Programma" chosen={isScheduled} onPress={() => onChange(chooseProgrammed(schedule, clock))} />
      </Row>
      {isScheduled && <Slot schedule={schedule} clock={clock} onChange={onChange} />}
    </Stack>
  );
}

function Slot({ schedule, clock, onChange }: TimePartProps) {
  const { day, caption, choices, hour, minutes, summary } = scheduleView(schedule, clock);
  const step = (delta: number) => onChange(stepClock(schedule, delta, clock));
  const names = useIsPhone() ? { hour: 'ore', minutes: 'minuti' } : null;
  return (
    <>
      <Row wrap>
        <Choice label="Oggi" chosen={day === 'today'} onPress={() => onChange(chooseDay('today', clock))} />
        <Choice label="Domani" chosen={day === 'tomorrow'} onPress={() => onChange(chooseDay('tomorrow', clock))} />
      </Row>
      <PosText variant="caption" tone="muted">
        {caption}
      </PosText>
      <Row wrap>
        {choices.map(({ label, minute, time, isChosen }) => (
          <Choice
            key={time}
            label={label}
            detail={time}
            chosen={isChosen}
            onPress={() => onChange(chooseMinute(schedule, minute, clock))}
          />
        ))}
      </Row>
      <PosText variant="caption" tone="muted">
        Oppure alle
      </PosText>
      <View style={styles.clock}>
        <ClockColumn digits={hour} name={names?.hour} up={[60]} down={[-60]} labels={HOUR_LABELS} onStep={step} />
        <PosText variant="display">:</PosText>
        <ClockColumn
          digits={minutes}
          name={names?.minutes}
          up={[1, 5]}
          down={[-1, -5]}
          labels={MINUTE_LABELS}
          onStep={step}
        />
      </View>
      <PosText weight="medium" accessibilityLiveRegion="polite">
        {summary}
      </PosText>
    </>
  );
}

interface ChoiceProps {
  label: string;
  detail?: string;
  chosen: boolean;
  onPress(): void;
}

const Choice = ({ label, detail, chosen, onPress }: ChoiceProps) => (
  <Tile selected={chosen} onPress={onPress} style={styles.choice}>
    <PosText weight="medium" style={styles.label}>
      {label}
    </PosText>
    {detail && (
      <PosText variant="caption" tone="muted">
        {detail}
      </PosText>
    )}
  </Tile>
);

const HOUR_LABELS: Readonly<Record<number, string>> = { 60: '+', [-60]: '−' };
const MINUTE_LABELS: Readonly<Record<number, string>> = { 1: '+1', 5: '+5', [-1]: '−1', [-5]: '−5' };

interface ClockColumnProps {
  digits: string;
  name: string | undefined;
  up: readonly number[];
  down: readonly number[];
  labels: Readonly<Record<number, string>>;
  onStep(delta: number): void;
}

function ClockColumn({ digits, name, up, down, labels, onStep }: ClockColumnProps) {
  const steps = (deltas: readonly number[]) => (
    <Row gap="xs">
      {deltas.map((delta) => (
        <Tile key={delta} onPress={() => onStep(delta)}>
          <PosText weight="medium">{labels[delta]}</PosText>
        </Tile>
      ))}
    </Row>
  );
  return (
    <View style={styles.column}>
      {steps(up)}
      <PosText variant="display" style={styles.digits}>
        {digits}
      </PosText>
      {name && (
        <PosText variant="caption" tone="muted">
          {name}
        </PosText>
      )}
      {steps(down)}
    </View>
  );
}

const styles = StyleSheet.create({
  choice: { flexGrow: 1, flexBasis: 90 },
  label: { textAlign: 'center' },
  clock: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: spacing.md },
  column: { alignItems: 'center', gap: spacing.xs },
  digits: { fontVariant: ['tabular-nums'] },
});

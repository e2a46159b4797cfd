/*
 * Draws the first step of recording work: start, end, shortcuts for the length and, for the
 * office, the technician. It keeps no state: values come from the recording object, and changes go
 * back through its edit function.
 */
import { StyleSheet, View } from 'react-native';
import { startHoursAt } from '../../../../../domain/works/times/day-time';
import { WORK_LOG_CHIPS } from '../../../../../domain/works/times/work-log';
import { PosButton } from '../../../../../ui/kit/controls/pos-button';
import { Row } from '../../../../../ui/kit/layout/row';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { DateTimeField } from '../../../../planning/form/when/date-time-field';
import { RadioRow } from '../../sections/plan/radio-row';
import { plannedTimes } from '../../sections/plan/work-patches';
import { applyRecordChip, hasPlannedSlot, hoursLabel } from './record-window';
import type { RecordWork } from './use-record-work';

/**
 * Needs a label for each chip in WORK_LOG_CHIPS, as the buttons look theirs up by chip.
 */
const CHIP_LABEL = { '+30m': '+30 min', '+1h': '+1 h', full_slot: 'Intera fascia' };

/** From when to when, and whose hours they are. */
export function HoursPage({ recording }: { recording: RecordWork }) {
  const { form, edit, work, timeZone, office, technicians, staffMemberId, minutes } = recording;
  // The window is replaced as a whole. A new start goes through startHoursAt, which may move the
  // end too, while a new end leaves the start alone.
  const { window } = form;
  // Used twice: to hide the full_slot chip when the plan has no slot, and to fill in the window
  // when that chip is pressed.
  const planned = plannedTimes(work, timeZone);
  // Technicians are listed only for the office and only if there are at least two. The last text
  // turns minutes into seconds for hoursLabel, so 90 becomes 5400 and reads "1 h 30 m"; zero or
  // less shows the request for a later end.
  return (
    <>
      <PosText variant="caption" tone="muted" weight="bold">
        1 di 2 · QUANTO
      </PosText>
      <DateTimeField
        label="Dalle"
        value={window.start}
        onChange={(start) => edit({ window: startHoursAt(window, start) })}
      />
      <DateTimeField label="Alle" value={window.end} onChange={(end) => edit({ window: { ...window, end } })} />
      <Row>
        {WORK_LOG_CHIPS.filter((chip) => chip !== 'full_slot' || hasPlannedSlot(planned)).map((chip) => (
          <PosButton
            key={chip}
            label={CHIP_LABEL[chip]}
            variant="soft"
            color="neutral"
            onPress={() => edit({ window: applyRecordChip(chip, window, planned) })}
            style={styles.chip}
          />
        ))}
      </Row>
      {office && technicians.length > 1 && (
        <View>
          <PosText variant="caption" tone="muted" weight="bold">
            TECNICO
          </PosText>
          {technicians.map(({ id, name }) => (
            <RadioRow key={id} label={name} on={id === staffMemberId} onPress={() => edit({ staffMemberId: id })} />
          ))}
        </View>
      )}
      <PosText tone="muted">
        {minutes > 0 ? `Durata: ${hoursLabel(minutes * 60)}` : 'La fine deve essere dopo l’inizio.'}
      </PosText>
    </>
  );
}

const styles = StyleSheet.create({
  chip: { flexGrow: 1 },
});

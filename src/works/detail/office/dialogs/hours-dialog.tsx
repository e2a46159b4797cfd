/*
 * Edits the start, the end and the billed line of one recorded segment, or deletes it. What is
 * shown is worked out anew on every render from the segment, the touched ends and the chosen line.
 * Saving sends just the differences through the write function of useShown, and deleting goes the
 * same way.
 */
import { useState } from 'react';
import type { RemoteSegment } from '../../../../api/operations/works/works';
import { billedLineId, hourlyLines } from '../../../../domain/works/billed-hours';
import { periodsLabel } from '../../../../domain/works/labels/time-labels';
import { startHoursAt, type DayTime, type DayTimeWindow } from '../../../../domain/works/times/day-time';
import { houseNow } from '../../../../store/server-clock';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { Stack } from '../../../../ui/kit/layout/stack';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { DateTimeField } from '../../../planning/form/when/date-time-field';
import { BilledService, CHOOSE_SERVICE } from '../../../compile/hours/billed-service';
import { hoursChange, segmentWindow } from './hours-change';
import { useShown, type ShownDialogProps } from './use-shown';

interface HoursDialogProps extends ShownDialogProps {
  timeZone: string;
  segment: RemoteSegment;
}

/** Corrects or deletes hours that were recorded. */
export function HoursDialog({ timeZone, segment: opened, onClose, ...given }: HoursDialogProps) {
  const { mutations, lines } = given;
  const labelOf = (hours: RemoteSegment) => periodsLabel([hours], timeZone, houseNow());
  const { part: segment, saving, problem, write } = useShown({ ...given, shown: opened, labelOf });
  // Held from the first render, so that the fallback window for a segment without a usable one
  // doesn't drift while the dialog is open.
  const [openedAt] = useState(() => houseNow());
  // What nobody touches here stays what others have made of it.
  const [edit, setEdit] = useState<Partial<DayTimeWindow>>({});
  // Touched ends lie over the segment's own, so if useShown hands out a newer segment, its
  // untouched ends show through.
  const hours = { ...segmentWindow(segment, openedAt, timeZone), ...edit };
  function moveStart(time: DayTime): void {
    const { start, end } = startHoursAt(hours, time);
    // The end joins the edit just when its day changed: if it was on 6 March and startHoursAt
    // answers 7 March, it is kept. Otherwise the spread of false adds nothing, and an end that
    // nobody touched stays out of the edit.
    setEdit({ ...edit, start, ...(end.day !== hours.end.day && { end }) });
  }
  const [chosenId, setChosenId] = useState<string | null>(null);
  const lineId = billedLineId(lines, segment, chosenId);
  const change = hoursChange(segment, hours, timeZone);
  // A service is demanded only where the work has an hourly line to choose. Without one, the hours
  // can be saved unbilled.
  const missing = lineId === null && hourlyLines(lines).length > 0 ? CHOOSE_SERVICE : null;
  const [isTried, setTried] = useState(false);
  // Silent until the first press of Salva. After that it is worked out on every render, so the
  // message goes as soon as the cause does.
  const wrong = isTried && (change.ok ? missing : change.problem);

  function save(): void {
    setTried(true);
    if (!change.ok || missing) return;
    // Undefined when the line is unknown or is the one the segment has already.
    const workProductId = lineId !== null && lineId !== segment.workProductId ? lineId : undefined;
    if (!change.ends && !workProductId) return onClose();
    // Ends may be null here, when only the line changed; spreading null adds no fields.
    void write(() => mutations.updateWorkSegment({ id: segment.id, ...change.ends, workProductId }));
  }

  return (
    <PosDialog
      visible
      title="Correggi ore"
      onBack={onClose}
      onDismiss={onClose}
      problem={wrong || problem}
      cancel={
        <PosButton
          label="Elimina"
          variant="outlined"
          color="neutral"
          disabledReason={saving}
          onPress={() => void write(() => mutations.deleteWorkSegment(segment.id))}
        />
      }
      actions={<PosButton label="Salva" disabledReason={saving} onPress={save} />}
    >
      <Stack gap="md">
        <DateTimeField label="Inizio" value={hours.start} onChange={moveStart} />
        <DateTimeField label="Fine" value={hours.end} onChange={(end) => setEdit({ ...edit, end })} />
        <BilledService lines={lines} chosenId={lineId} onChoose={setChosenId} />
      </Stack>
    </PosDialog>
  );
}

import { useState } from 'react';
import type { RemoteLine, RemoteSegment } from '../../../../api/operations/works/works';
import { billedLineId } from '../../../../domain/works/billed-hours';
import { houseNow } from '../../../../store/server-clock';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { Stack } from '../../../../ui/kit/layout/stack';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import type { WorkMutations } from '../../../data/online/work-mutations';
import { problemOf } from '../../../planning/form/problem-of';
import { useWriter } from '../../../planning/form/use-writer';
import { DateTimeField } from '../../../planning/form/when/date-time-field';
import { BilledService } from '../../../compile/hours/billed-service';
import { asShown } from './as-shown';
import { hoursChange, segmentWindow } from './hours-change';

interface HoursDialogProps {
  mutations: WorkMutations;
  workId: string;
  timeZone: string;
  segment: RemoteSegment;
  /** Those of the work. */
  lines: readonly RemoteLine[];
  /** The hours were changed or deleted, or what is to be said instead; also after the dialog was closed. */
  onDone: (notice?: string) => void;
  onClose: () => void;
}

/** Corrects or deletes hours that were recorded. */
export function HoursDialog({ mutations, workId, timeZone, segment, lines, onDone, onClose }: HoursDialogProps) {
  const { busy, error, run } = useWriter();
  // The work may be read again meanwhile: what nobody touched here stays what it has become.
  const [opened] = useState(segment);
  const [hours, setHours] = useState(() => segmentWindow(opened, houseNow(), timeZone));
  const [lineId, setLineId] = useState(() => billedLineId(lines, segment));
  const [problem, setProblem] = useState<string | null>(null);

  async function write(change: () => Promise<unknown>): Promise<void> {
    const result = await run(() => asShown(mutations, workId, segment, change));
    if (result.ok) onDone(result.value);
  }

  function save(): void {
    const change = hoursChange(opened, hours, timeZone);
    setProblem(change.ok ? null : change.problem);
    if (!change.ok) return;
    const workProductId = lineId !== null && lineId !== segment.workProductId ? lineId : undefined;
    if (!change.ends && !workProductId) return onClose();
    void write(() => mutations.updateWorkSegment({ id: segment.id, ...change.ends, workProductId }));
  }

  const saving = busy ? 'Sto salvando…' : null;
  return (
    <PosDialog
      visible
      title="Correggi ore"
      onBack={onClose}
      onDismiss={onClose}
      problem={problemOf(problem, error)}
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
        <DateTimeField label="Inizio" value={hours.start} onChange={(start) => setHours({ ...hours, start })} />
        <DateTimeField label="Fine" value={hours.end} onChange={(end) => setHours({ ...hours, end })} />
        <BilledService lines={lines} chosenId={lineId} onChoose={setLineId} />
      </Stack>
    </PosDialog>
  );
}

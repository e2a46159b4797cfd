import { useState } from 'react';
import { billedLineId, hourlyLines } from '../../../domain/works/billed-hours';
import { timeRangeLabel } from '../../../domain/works/labels/time-labels';
import type { FormProblem } from '../../../ui/kit/forms/form-problem';
import { FormPart } from '../../../ui/kit/forms/form-scroll';
import { PosText } from '../../../ui/kit/text/pos-text';
import { overlapWarning } from '../../data/hours/overlaps';
import { DateTimeField } from '../../planning/form/when/date-time-field';
import { compileGestures, runCompileGestures } from '../gestures/compile-gestures';
import { StepFrame } from '../step-frame';
import { useTellDirty } from '../step-props';
import type { CompileStepProps } from '../step-props';
import { BilledService } from './billed-service';
import { minutesOf } from './own-hours';
import { useHoursWindow } from './use-hours-window';

/** From when to when the technician has worked. */
export function HoursStep({ work, timeZone, gestures, onNext, onDirty, ...frame }: CompileStepProps) {
  const { segment, own, shown, hours, isChanged, change } = useHoursWindow(work, timeZone);
  const [chosenId, setChosenId] = useState<string | null>(null);
  const [problem, setProblem] = useState<FormProblem | null>(null);
  useTellDirty(isChanged || chosenId !== null, onDirty);
  const warning = hours && overlapWarning(hours.startAt, hours.endAt, own, segment?.id ?? null, timeZone);

  const lineId = billedLineId(work.lines, segment, chosenId);

  function goOn(): void {
    const isAsStored = segment !== undefined && !isChanged && lineId === segment.workProductId;
    if (isAsStored) return onNext();
    const hasNoService = lineId === null && hourlyLines(work.lines).length > 0;
    const missing = hasNoService ? { text: 'Scegli su quale servizio vanno le ore.', part: 'service' } : null;
    setProblem(hours ? missing : { text: 'L’ora di fine deve essere dopo quella di inizio.', part: 'end' });
    if (!hours || missing) return;
    const input = { step: 'hours', ...hours, segmentId: segment?.id ?? null, lineId } as const;
    runCompileGestures(gestures, work.id, compileGestures(work, input));
    onNext();
  }

  return (
    <StepFrame
      stepNumber={frame.stepNumber}
      stepCount={frame.stepCount}
      title="Quanto ci hai messo?"
      onBack={frame.onBack}
      onNext={goOn}
      problem={problem}
    >
      {work.plannedStartAt && (
        <PosText tone="muted">Previsto {timeRangeLabel(work.plannedStartAt, work.plannedEndAt, timeZone)}</PosText>
      )}
      <DateTimeField label="Dalle" value={shown.start} onChange={(time) => change('start', time)} />
      <FormPart name="end">
        <DateTimeField label="Alle" value={shown.end} onChange={(time) => change('end', time)} />
      </FormPart>
      <PosText weight="medium">Totale {totalText(hours ? minutesOf(hours) : 0)}</PosText>
      {warning && <PosText tone="warning">{warning}</PosText>}
      <FormPart name="service">
        <BilledService lines={work.lines} chosenId={lineId} onChoose={setChosenId} />
      </FormPart>
      <PosText variant="caption" tone="muted">
        Le ore dei servizi «dagli orari» si calcolano da qui.
      </PosText>
    </StepFrame>
  );
}

const totalText = (minutes: number): string =>
  minutes > 0 ? `${Math.floor(minutes / 60)} h ${minutes % 60} min` : '—';

import { useState } from 'react';
import { timeRangeLabel } from '../../../domain/works/labels/time-labels';
import { wallDiffMinutes } from '../../../domain/works/times/day-time';
import { PosText } from '../../../ui/kit/text/pos-text';
import { overlapWarning } from '../../data/hours/overlaps';
import { DateTimeField } from '../../planning/form/when/date-time-field';
import { compileGestures, runCompileGestures } from '../gestures/compile-gestures';
import { StepFrame } from '../step-frame';
import { useTellDirty } from '../step-props';
import type { CompileStepProps } from '../step-props';
import { hoursOf } from './own-hours';
import { useHoursWindow } from './use-hours-window';

/** From when to when the technician has worked. */
export function HoursStep({ work, locationId, timeZone, gestures, onNext, onDirty, ...frame }: CompileStepProps) {
  const { segment, own, shown, isChanged, change } = useHoursWindow(work, locationId, timeZone);
  const [isRefused, setRefused] = useState(false);
  useTellDirty(isChanged, onDirty);
  const hours = hoursOf(shown, segment, timeZone);
  const warning = hours && overlapWarning(hours.startAt, hours.endAt, own, segment?.id ?? null, timeZone);

  function goOn(): void {
    if (segment && !isChanged) return onNext();
    setRefused(hours === null);
    if (!hours) return;
    const input = { step: 'hours', ...hours, segmentId: segment?.id ?? null } as const;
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
    >
      {work.plannedStartAt && (
        <PosText tone="muted">Previsto {timeRangeLabel(work.plannedStartAt, work.plannedEndAt, timeZone)}</PosText>
      )}
      <DateTimeField label="Dalle" value={shown.start} onChange={(time) => change('start', time)} />
      <DateTimeField label="Alle" value={shown.end} onChange={(time) => change('end', time)} />
      <PosText weight="medium">Totale {totalText(wallDiffMinutes(shown.start, shown.end))}</PosText>
      {warning && <PosText tone="warning">{warning}</PosText>}
      {isRefused && <PosText tone="danger">L’ora di fine deve essere dopo quella di inizio.</PosText>}
      <PosText variant="caption" tone="muted">
        Le ore dei servizi «dagli orari» si calcolano da qui.
      </PosText>
    </StepFrame>
  );
}

const totalText = (minutes: number): string =>
  minutes > 0 ? `${Math.floor(minutes / 60)} h ${minutes % 60} min` : '—';

import { useState } from 'react';
import { View } from 'react-native';
import { billedLineId, hourlyLines } from '../../../domain/works/billed-hours';
import type { FieldSegment } from '../../../domain/works/field-work';
import { shortDayLabel } from '../../../domain/works/labels/day-labels';
import { timeRangeLabel } from '../../../domain/works/labels/time-labels';
import { dayOfInstant } from '../../../domain/works/times/days-in-zone';
import type { FormProblem } from '../../../ui/kit/forms/form-problem';
import { FormPart } from '../../../ui/kit/forms/form-scroll';
import { PosText } from '../../../ui/kit/text/pos-text';
import { overlapWarning } from '../../data/hours/overlaps';
import { DateTimeField } from '../../planning/form/when/date-time-field';
import { compileGestures, runCompileGestures } from '../gestures/compile-gestures';
import { RadioRow } from '../../detail/office/sections/plan/radio-row';
import { StepFrame } from '../step-frame';
import { useTellDirty, type CompileStepProps } from '../step-props';
import { BilledService, CHOOSE_SERVICE } from './billed-service';
import { minutesOf } from './own-hours';
import { useHoursWindow } from './use-hours-window';

/** From when to when the technician has worked. */
export function HoursStep({ work, timeZone, gestures, onNext, onDirty, ...frame }: CompileStepProps) {
  const { recorded, segment, own, shown, hours, isApart, isChanged, open, change } = useHoursWindow(work, timeZone);
  const [isAdded, setAdded] = useState<boolean | null>(null);
  const [chosenId, setChosenId] = useState<string | null>(null);
  const [problem, setProblem] = useState<FormProblem | null>(null);
  useTellDirty(isChanged || chosenId !== null, onDirty);
  /** The hours that these take the place of. */
  const corrected = isApart && isAdded ? undefined : segment;
  const warning = hours && overlapWarning(hours.startAt, hours.endAt, own, corrected?.id ?? null, timeZone);

  const labelOf = ({ startAt, endAt }: Pick<FieldSegment, 'endAt' | 'startAt'>) =>
    `${shortDayLabel(dayOfInstant(startAt, timeZone) ?? '')}, ${timeRangeLabel(startAt, endAt, timeZone)}`;

  const lineId = billedLineId(work.lines, corrected, chosenId);

  function choose(segmentId: string): void {
    open(segmentId);
    setAdded(null);
  }

  function goOn(): void {
    const isAsStored = segment !== undefined && !isChanged && lineId === segment.workProductId;
    if (isAsStored) return onNext();
    const hasNoService = lineId === null && hourlyLines(work.lines).length > 0;
    const isUnsaid = isApart && isAdded === null;
    const missing =
      (isUnsaid && { text: 'Scegli se le ore si aggiungono o correggono le altre.', part: 'visit' }) ||
      (hasNoService ? { text: CHOOSE_SERVICE, part: 'service' } : null);
    setProblem(hours ? missing : { text: 'L’ora di fine deve essere dopo quella di inizio.', part: 'end' });
    if (!hours || missing) return;
    const input = { step: 'hours', ...hours, segmentId: corrected?.id ?? null, lineId } as const;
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
      {recorded.length > 1 && (
        <View accessibilityRole="radiogroup">
          <PosText weight="medium">Hai già registrato queste ore. Quali correggi?</PosText>
          {recorded.map(({ id, ...period }) => (
            <RadioRow key={id} label={labelOf(period)} on={id === segment?.id} onPress={() => choose(id)} />
          ))}
        </View>
      )}
      <DateTimeField label="Dalle" value={shown.start} onChange={(time) => change('start', time)} />
      <FormPart name="end">
        <DateTimeField label="Alle" value={shown.end} onChange={(time) => change('end', time)} />
      </FormPart>
      {isApart && (
        <FormPart name="visit">
          <View accessibilityRole="radiogroup">
            <PosText weight="medium">Hai già registrato {labelOf(segment!)}. Queste ore:</PosText>
            <RadioRow label="Si aggiungono" on={isAdded === true} onPress={() => setAdded(true)} />
            <RadioRow label="Correggono quelle" on={isAdded === false} onPress={() => setAdded(false)} />
          </View>
        </FormPart>
      )}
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

import { useState } from 'react';
import { MINUTE_MS } from '../../../domain/time/time-zone';
import { billedLineId, hourlyLines } from '../../../domain/works/billed-hours';
import { periodsLabel, type Period } from '../../../domain/works/labels/time-labels';
import { MINUTE_STEP } from '../../../domain/works/times/day-time';
import { houseNow } from '../../../store/server-clock';
import type { FormProblem } from '../../../ui/kit/forms/form-problem';
import { FormPart } from '../../../ui/kit/forms/form-scroll';
import { PosText } from '../../../ui/kit/text/pos-text';
import { overlapWarning } from '../../data/hours/overlaps';
import { DateTimeField } from '../../planning/form/when/date-time-field';
import { compileGestures, runCompileGestures } from '../gestures/compile-gestures';
import { StepFrame } from '../step-frame';
import { useTellDirty, type CompileStepProps } from '../step-props';
import { BilledService, CHOOSE_SERVICE } from './billed-service';
import { Choice } from './choice';
import { minutesOf, type Hours } from './own-hours';
import { useHoursWindow } from './use-hours-window';
import { WhenWorked } from './when-worked';

/** From when to when the technician has worked. */
export function HoursStep({ work, timeZone, gestures, onNext, onDirty, ...frame }: CompileStepProps) {
  const page = useHoursWindow(work, timeZone);
  const { openedAt, recorded, segment, own, shown, hours, choices, isApart, isAsked, isChanged, open, change } = page;
  const [isAdded, setAdded] = useState<boolean | null>(null);
  const [chosenId, setChosenId] = useState<string | null>(null);
  const [told, setTold] = useState<{ problem: FormProblem; of: string } | null>(null);
  useTellDirty(isChanged || chosenId !== null, onDirty);
  /** The hours that these take the place of. */
  const corrected = isApart && isAdded ? undefined : segment;
  const warning = hours && overlapWarning(hours.startAt, hours.endAt, own, corrected?.id ?? null, timeZone);

  const labelOf = (period: Period) => periodsLabel([period], timeZone, openedAt);

  const lineId = billedLineId(work.lines, corrected, chosenId);
  const answers = JSON.stringify([hours, isAdded, lineId, isChanged]);
  /** Gone as soon as somebody has put it right. */
  const problem = told?.of === answers ? told.problem : null;

  function stop(text: string, part: string): false {
    setTold({ problem: { text, part }, of: answers });
    return false;
  }

  /** Null for hours that are still to be recorded. */
  function choose(segmentId: string | null, chosen?: Hours): void {
    open(segmentId, chosen);
    setAdded(null);
    setChosenId(null);
  }

  /** Answers whether nothing was in the way. */
  function save(): boolean {
    const isAsStored = segment !== undefined && !isChanged && lineId === segment.workProductId;
    if (isAsStored) return true;
    if (!hours) return stop('L’ora di fine deve essere dopo quella di inizio.', 'end');
    if (isApart && isAdded === null) return stop('Scegli se le ore si aggiungono o correggono le altre.', 'visit');
    if (lineId === null && hourlyLines(work.lines).length > 0) return stop(CHOOSE_SERVICE, 'service');
    const isAhead = Date.parse(hours.endAt) - houseNow().getTime() > MINUTE_STEP * MINUTE_MS;
    if (isAhead && problem?.text !== ENDS_AHEAD) return stop(ENDS_AHEAD, 'end');
    const input = { step: 'hours', ...hours, segmentId: corrected?.id ?? null, lineId } as const;
    runCompileGestures(gestures, work.id, compileGestures(work, input));
    return true;
  }

  function addMore(): void {
    // What was corrected of the older hours isn't lost over it.
    if (segment && save()) choose(null);
  }

  function addNothing(): void {
    if (!segment || save()) onNext();
  }

  function goOn(): void {
    // Whoever adds another visit has answered.
    const isAnswered = isApart && isAdded !== false;
    if (isAsked && segment && hours && !isAnswered) stop('Scegli se hai lavorato anche dopo.', 'when');
    else if (choices.length > 0 && !isChanged) stop('Scegli quando ci hai lavorato.', 'when');
    else if (save()) onNext();
  }

  return (
    <StepFrame
      stepNumber={frame.stepNumber}
      stepCount={frame.stepCount}
      title="Quanto ci hai messo?"
      onBack={frame.onBack}
      onNext={goOn}
      problem={problem}
      agreedTo={problem?.text}
    >
      {work.plannedStartAt && (
        <PosText tone="muted">Previsto {labelOf({ startAt: work.plannedStartAt, endAt: work.plannedEndAt })}</PosText>
      )}
      {recorded.length > 1 && (
        <Choice
          question="Hai già registrato queste ore. Quali correggi?"
          options={recorded.map(({ id, ...period }) => ({
            label: labelOf(period),
            on: id === segment?.id,
            onPress: () => choose(id),
          }))}
        />
      )}
      <WhenWorked
        work={work}
        timeZone={timeZone}
        page={page}
        onMore={addMore}
        onChoose={(chosen) => choose(null, chosen)}
        onNothing={addNothing}
      />
      <DateTimeField label="Dalle" value={shown.start} onChange={(time) => change('start', time)} />
      <FormPart name="end">
        <DateTimeField label="Alle" value={shown.end} onChange={(time) => change('end', time)} />
      </FormPart>
      {isApart && (
        <FormPart name="visit">
          <Choice
            question={`Hai già registrato ${labelOf(segment!)}. Queste ore:`}
            options={[
              { label: 'Si aggiungono', on: isAdded === true, onPress: () => setAdded(true) },
              { label: 'Correggono quelle', on: isAdded === false, onPress: () => setAdded(false) },
            ]}
          />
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

const ENDS_AHEAD = 'Queste ore finiscono più tardi di adesso. Se è giusto, premi di nuovo «Avanti».';

const totalText = (minutes: number): string =>
  minutes > 0 ? `${Math.floor(minutes / 60)} h ${minutes % 60} min` : '—';

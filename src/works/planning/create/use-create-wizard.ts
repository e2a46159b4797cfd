import { useState } from 'react';
import type { WorkCapabilities } from '../../../domain/works/capabilities';
import { houseNow } from '../../../store/server-clock';
import type { FormProblem } from '../../../ui/kit/forms/form-problem';
import { useTill } from '../../../ui/navigation/till';
import { useWorkMutations } from '../../data/online/use-mutations';
import { useStaffMembers } from '../../data/online/use-works';
import { requestFieldWorksPull } from '../../data/pull/field-works-loop';
import { useLeaveWhenDone } from '../form/page/use-leave-when-done';
import { proposedWindow } from '../form/when/proposed-window';
import { useWriter } from '../form/use-writer';
import { createLabel } from './model/create-texts';
import { plannerOf } from './model/planner';
import {
  createSteps,
  firstBlockedStep,
  neighbourStep,
  STEP_PROBLEM_TEXT,
  stepBlocker,
  type CreateStep,
  type StepProblem,
} from './model/steps';
import { EMPTY_DRAFT, interventionInput, isUnsaved, type WorkDraft } from './model/work-draft';
import { buildTaskCreateInput } from './series/task-input';
import { taskSeriesBlockedReason, useTaskSeries } from './series/use-task-series';

export interface NewWork {
  timeZone: string;
  caps: WorkCapabilities;
  kind: 'intervention' | 'task';
  /** The day that somebody was looking at. */
  day?: string;
}

/** Each part of a page bears the name of its problem. */
const problemAt = (problem: StepProblem): FormProblem => ({ text: STEP_PROBLEM_TEXT[problem], part: problem });

/** What opens over the wizard. */
type WizardDialog = 'customer' | 'newCustomer' | 'address' | 'newAddress' | 'staff' | 'priority';

export type CreateWizard = ReturnType<typeof useCreateWizard>;

export function useCreateWizard({ timeZone, caps, kind, day }: NewWork) {
  const { locationId } = useTill();
  const planner = plannerOf(kind, caps);
  const steps = createSteps(planner);
  const mutations = useWorkMutations(locationId);
  const writer = useWriter();
  const [done, leave] = useLeaveWhenDone();
  const [first] = useState(() => ({ ...EMPTY_DRAFT, ...(day && proposedWindow(houseNow(), timeZone, day)) }));
  const [draft, setDraft] = useState<WorkDraft>(first);
  const [wanted, setStep] = useState<CreateStep>(steps[0]!);
  const [problem, setProblem] = useState<FormProblem | null>(null);
  const [dialog, open] = useState<WizardDialog | null>(null);
  const { state: staff, refetch: readStaff } = useStaffMembers(locationId, planner.choosesStaff);

  // Whoever takes over the till may see other steps.
  const step = steps.includes(wanted) ? wanted : steps[0]!;
  const repeats = planner.isTask && planner.forOffice && draft.repeats;
  const series = useTaskSeries({ draft, series: draft.series, repeats, timeZone });
  const saving = writer.busy || done;

  // The page goes once the answer is there, and would take along whatever came after the tap.
  function edit(changes: Partial<WorkDraft>): void {
    if (saving) return;
    setDraft((before) => ({ ...before, ...changes }));
    setProblem(null);
  }

  function goTo(next: CreateStep, why: StepProblem | null = null): void {
    if (saving) return;
    setStep(next);
    setProblem(why && problemAt(why));
    // What a broken line kept away would else stay away until the page is left, with all that was written on it.
    if (staff.status === 'error') void readStaff();
    if (series.preview.status === 'error') void series.refetch();
  }

  function goOn(): void {
    const blocker = stepBlocker(step, draft, planner.isTask);
    if (blocker) setProblem(problemAt(blocker));
    else goTo(neighbourStep(steps, step, 1));
  }

  /** The work, or the first of its series. */
  async function sendWork(): Promise<{ id: string } | undefined> {
    if (repeats && series.built.ok) return (await mutations.createRecurringWorks(series.built.input))[0];
    return mutations.createWork(
      planner.isTask
        ? buildTaskCreateInput(draft, planner.forOffice, timeZone)
        : interventionInput(draft, planner, timeZone),
    );
  }

  async function create(): Promise<void> {
    const blocked = firstBlockedStep(steps, draft, planner.isTask);
    if (blocked) return goTo(blocked.step, blocked.problem);
    if (saving || (repeats && !series.ready)) return;
    setProblem(null);
    const sent = await writer.run(sendWork);
    if (!sent.ok) return;
    requestFieldWorksPull();
    // The list behind may leave it out, by its filter or its days.
    leave(caps.readInterventions ? sent.value?.id : undefined);
  }

  return {
    timeZone,
    day,
    planner,
    steps,
    step,
    draft,
    edit,
    goTo,
    goOn,
    goBack: () => goTo(neighbourStep(steps, step, -1)),
    problem,
    error: writer.error,
    /** Null until they are read. */
    staff: staff.status === 'ready' ? staff.data : null,
    staffIs: staff.status,
    series,
    dialog,
    open,
    unsaved: isUnsaved(draft, first) && !done,
    create,
    createLabel: createLabel(planner, series.dates),
    createBlocked: saving ? 'Sto salvando…' : repeats ? taskSeriesBlockedReason(series) : null,
  };
}

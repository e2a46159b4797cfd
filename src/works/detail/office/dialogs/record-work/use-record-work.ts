import { useState } from 'react';
import type { RemoteWork } from '../../../../../api/operations/works/works';
import type { WorkCapabilities } from '../../../../../domain/works/capabilities';
import type { DayTimeWindow } from '../../../../../domain/works/times/day-time';
import { houseNow } from '../../../../../store/server-clock';
import { useTill } from '../../../../../ui/navigation/till';
import { useStaffMembers, useWorkCatalog } from '../../../../data/online/use-works';
import type { WorkMutations } from '../../../../data/online/work-mutations';
import { minutesOf } from '../../../../compile/hours/own-hours';
import { useWriter } from '../../../../planning/form/use-writer';
import { windowInstants } from '../../sections/plan/window-instants';
import { defaultStaffId, serviceChoices, staffChoices, type ServiceChoice } from './record-choices';
import { buildRecordInput, staffProblem } from './record-input';
import { openingHours } from './record-window';

export interface RecordWorkProps {
  mutations: WorkMutations;
  timeZone: string;
  work: RemoteWork;
  caps: Pick<WorkCapabilities, 'lines' | 'report' | 'status' | 'staffRead'>;
  /** The customer lacks what an invoice needs. */
  customerToComplete: boolean;
  /** Opened to complete the work. */
  markDoneFirst: boolean;
  /** The hours go to a technician who is chosen here. */
  office: boolean;
  /** Also called when the dialog was closed before the answer came. */
  onDone: () => void;
  onClose: () => void;
}

interface RecordForm {
  step: 1 | 2;
  window: DayTimeWindow;
  service: Pick<ServiceChoice, 'key' | 'target'> | null;
  search: string;
  note: string;
  markDone: boolean;
  performed: string;
  /** Null until somebody says so. */
  skipHours: boolean | null;
  staffMemberId: string | null;
}

export function useRecordWork(given: RecordWorkProps) {
  const { mutations, timeZone, work, caps, markDoneFirst, office, onDone } = given;
  const { locationId } = useTill();
  const { state: catalog } = useWorkCatalog(locationId, caps.lines);
  const readsStaff = office && caps.staffRead;
  const { state: staff } = useStaffMembers(locationId, readsStaff);
  const { busy, error, run } = useWriter();
  const completing = markDoneFirst && caps.status;
  const [form, setForm] = useState<RecordForm>(() => ({
    step: 1,
    window: openingHours(work, houseNow(), timeZone),
    service: null,
    search: '',
    note: '',
    markDone: completing,
    performed: work.performedWork ?? '',
    skipHours: null,
    staffMemberId: null,
  }));
  const [problem, setProblem] = useState<string | null>(null);
  const edit = (changes: Partial<RecordForm>) => setForm((before) => ({ ...before, ...changes }));

  const technicians = staffChoices(work.assignedStaff, staff.status === 'ready' ? staff.data : []);
  // Until the staff has been read, nobody can say that there is no one.
  const canRecord = !office || technicians.length > 0 || (readsStaff && staff.status === 'loading');
  const skipHours = completing && (!canRecord || (form.skipHours ?? work.segments.length > 0));
  const staffMemberId = form.staffMemberId ?? defaultStaffId(work.assignedStaff, technicians);

  const when = windowInstants(form.window, timeZone);

  function goOn(): void {
    const why = staffProblem({ office, staffMemberId }) ?? (when.ok ? null : when.problem);
    setProblem(why);
    // What was only proposed so far is now said: it must not change under somebody who has gone on.
    if (!why) edit({ step: 2, skipHours: false, staffMemberId });
  }

  function goBack(): void {
    setProblem(null);
    edit({ step: 1 });
  }

  async function submit(): Promise<void> {
    const built = buildRecordInput({
      ...form,
      work,
      timeZone,
      office,
      skipHours,
      staffMemberId,
      target: form.service?.target ?? null,
      canReport: caps.report,
    });
    setProblem(built.ok ? null : built.problem);
    if (built.ok && (await run(() => mutations.recordWork(built.input))).ok) onDone();
  }

  return {
    ...given,
    form,
    edit,
    completing,
    technicians,
    canRecord,
    skipHours,
    staffMemberId,
    minutes: when.ok ? minutesOf(when) : 0,
    /** Null while nothing but the lines of the work is offered. */
    catalog: caps.lines ? catalog : null,
    services: serviceChoices(
      work.lines,
      caps.lines && catalog.status === 'ready' ? catalog.data.items : [],
      form.search,
    ),
    problem,
    busy,
    error,
    goOn,
    goBack,
    submit,
  };
}

export type RecordWork = ReturnType<typeof useRecordWork>;

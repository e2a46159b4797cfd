import { useState } from 'react';
import type { RemoteSegment, RemoteWork } from '../../../../../api/operations/works/works';
import { joined } from '../../../../../domain/joined';
import type { WorkCapabilities } from '../../../../../domain/works/capabilities';
import { periodsLabel } from '../../../../../domain/works/labels/time-labels';
import type { DayTimeWindow } from '../../../../../domain/works/times/day-time';
import { houseNow } from '../../../../../store/server-clock';
import { useTill } from '../../../../../ui/navigation/till';
import { useStaffMembers, useWorkCatalog } from '../../../../data/online/use-works';
import type { WorkMutations } from '../../../../data/online/work-mutations';
import { minutesOf } from '../../../../compile/hours/own-hours';
import { useWriter } from '../../../../planning/form/use-writer';
import { windowInstants } from '../../sections/plan/window-instants';
import { AGAIN } from '../use-shown';
import { defaultStaffId, serviceChoices, staffChoices, type ServiceChoice } from './record-choices';
import { buildRecordInput, staffProblem } from './record-input';
import { openingHours } from './record-window';
import { arrivedHours, recordWrites } from './record-writes';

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
  /** The page beneath shows something else than there is, or may do so. */
  onStale: () => void;
  onClose: () => void;
}

interface RecordForm {
  step: 1 | 2;
  window: DayTimeWindow;
  service: Pick<ServiceChoice, 'key' | 'target'> | null;
  search: string;
  note: string;
  markDone: boolean;
  /** Null until somebody types. */
  performed: string | null;
  /** Null until somebody says so. */
  skipHours: boolean | null;
  staffMemberId: string | null;
}

export function useRecordWork(given: RecordWorkProps) {
  const { mutations, timeZone, caps, markDoneFirst, office, onDone, onStale } = given;
  /** As whoever records knew it when they sent it: the page beneath may show by now what they are about to send again. */
  const [seen, setSeen] = useState<RemoteWork | null>(null);
  const work = seen ?? given.work;
  const [record] = useState(() => recordWrites(mutations));
  /** Hours that came in the meantime: they may be the very ones that are being recorded. */
  const [arrived, setArrived] = useState<readonly RemoteSegment[]>([]);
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
    performed: null,
    skipHours: null,
    staffMemberId: null,
  }));
  const [problem, setProblem] = useState<string | null>(null);
  const edit = (changes: Partial<RecordForm>) => {
    setProblem(null);
    setForm((before) => ({ ...before, ...changes }));
  };
  const performed = form.performed ?? work.performedWork ?? '';

  const technicians = staffChoices(work.assignedStaff, staff.status === 'ready' ? staff.data : []);
  // Until the staff has been read, nobody can say that there is no one.
  const canRecord = !office || technicians.length > 0 || (readsStaff && staff.status === 'loading');
  const skipHours = completing && (!canRecord || (form.skipHours ?? work.segments.length > 0));
  const staffMemberId = form.staffMemberId ?? defaultStaffId(work.assignedStaff, technicians);

  const when = windowInstants(form.window, timeZone);

  function goOn(): void {
    const why = staffProblem({ office, staffMemberId }) ?? (when.ok ? null : when.problem);
    // What was only proposed so far is now said: it must not change under somebody who has gone on.
    if (why) setProblem(why);
    else edit({ step: 2, skipHours: false, staffMemberId });
  }

  /** Whether the hours are `there` already is for a person to say, once others have come. */
  async function submit(areThere = false): Promise<void> {
    const built = buildRecordInput({
      ...form,
      work,
      timeZone,
      office,
      performed,
      markDone: skipHours || form.markDone,
      skipHours: skipHours || areThere,
      staffMemberId,
      target: form.service?.target ?? null,
      canReport: caps.report,
    });
    setProblem(built.ok ? null : built.problem);
    if (!built.ok) return;
    const { input } = built;
    setSeen(work);
    const sent = await run(async () => input && record(input, work));
    if (sent.ok && !sent.value) return onDone();
    onStale();
    if (!sent.ok || !sent.value) return;
    const news = input?.startAt ? arrivedHours(sent.value, work) : [];
    setSeen(sent.value);
    if (news.length > 0) setArrived(news);
    else setProblem(`Intanto qualcun altro l’ha segnato come fatto. ${AGAIN}`);
  }

  const nameOf = ({ staffMemberId: id }: RemoteSegment) => technicians.find((one) => one.id === id)?.name;
  const arrivedText = arrived
    .map((hours) => joined(' ', nameOf(hours), periodsLabel([hours], timeZone, houseNow())))
    .join(', ');

  return {
    ...given,
    work,
    form,
    performed,
    /** Empty while there is nothing to ask. */
    arrivedText,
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
    goBack: () => edit({ step: 1 }),
    submit,
    addToArrived() {
      setArrived([]);
      return submit();
    },
  };
}

export type RecordWork = ReturnType<typeof useRecordWork>;

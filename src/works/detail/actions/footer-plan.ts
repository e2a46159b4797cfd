import type { WorkCapabilities } from '../../../domain/works/capabilities';
import {
  workStatusPlan,
  type SecondaryWorkAction,
  type WorkStatus,
  type WorkStatusPlan,
} from '../../../domain/works/work-status';

export interface StatusAction extends SecondaryWorkAction {
  label: string;
}

/** "complete" records hours too, "close" only says that the work is done. */
type PrimaryAction = { kind: 'schedule'; label: 'Pianifica' } | { kind: 'complete' | 'close'; label: 'Completa' };

export interface FooterPlan {
  canRecord: boolean;
  primary: PrimaryAction | null;
  secondary: StatusAction[];
}

interface WorkFacts {
  status: WorkStatus;
  /** Somebody has planned when it begins. */
  hasDate: boolean;
  /** An invoice has been made of it. */
  locked?: boolean;
  isTask?: boolean;
}

const ACTION_LABEL: Record<SecondaryWorkAction['key'], string> = {
  start: 'Avvia',
  resume: 'Riprendi',
  hold: 'Sospendi',
  cancel: 'Annulla',
  reopen: 'Riapri',
};

const RIGHT_TO_MOVE: Record<WorkStatus, 'status' | 'cancel' | 'priority'> = {
  to_schedule: 'priority',
  scheduled: 'priority',
  in_progress: 'status',
  on_hold: 'status',
  done: 'status',
  canceled: 'cancel',
};

/** What whoever looks at a work may do with it as a whole. */
export function footerPlan(work: WorkFacts, caps: WorkCapabilities): FooterPlan {
  const { status, hasDate, isTask = false } = work;
  const { primary, secondary } = workStatusPlan(status, hasDate);
  return {
    canRecord: !isTask && caps.hours && status !== 'canceled',
    primary: primaryAction(primary, work, caps),
    secondary: secondary
      // What is over is the office's.
      .filter(() => status !== 'done' || caps.priority)
      .filter(({ to }) => status !== 'canceled' || to === (hasDate ? 'scheduled' : 'to_schedule'))
      .filter(({ to }) => caps[RIGHT_TO_MOVE[to]])
      .map((action) => ({ ...action, label: isTask && action.key === 'cancel' ? 'Salta' : ACTION_LABEL[action.key] })),
  };
}

function primaryAction(
  next: WorkStatusPlan['primary'],
  { locked = false, isTask = false }: WorkFacts,
  caps: WorkCapabilities,
): PrimaryAction | null {
  if (!next) return null;
  if (next.kind === 'schedule' || next.to === 'scheduled') {
    return caps.create && !locked ? { kind: 'schedule', label: 'Pianifica' } : null;
  }
  if (!caps.status) return null;
  return { kind: isTask || !caps.hours ? 'close' : 'complete', label: 'Completa' };
}

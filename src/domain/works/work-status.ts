export const WORK_STATUS_ORDER = ['to_schedule', 'scheduled', 'in_progress', 'on_hold', 'done', 'canceled'] as const;
export type WorkStatus = (typeof WORK_STATUS_ORDER)[number];

const WORK_STEPS = ['to_schedule', 'scheduled', 'done'] as const;

export interface WorkStep {
  key: (typeof WORK_STEPS)[number];
  current: boolean;
  reached: boolean;
}

/** "schedule" asks for the missing date. */
export type PrimaryWorkAction = { kind: 'schedule' } | { kind: 'set_status'; to: WorkStatus };

export interface SecondaryWorkAction {
  key: 'start' | 'resume' | 'hold' | 'cancel' | 'reopen';
  to: WorkStatus;
}

export interface WorkStatusPlan {
  steps: WorkStep[];
  showInProgress: boolean;
  primary: PrimaryWorkAction | null;
  secondary: readonly SecondaryWorkAction[];
}

interface StatusRules {
  /** The place among the steps, or -1 beside them. */
  step: number;
  transitions: readonly WorkStatus[];
  secondary: readonly SecondaryWorkAction[];
}

const CANCEL: SecondaryWorkAction = { key: 'cancel', to: 'canceled' };

const RULES: Record<WorkStatus, StatusRules> = {
  to_schedule: { step: 0, transitions: ['scheduled', 'canceled'], secondary: [CANCEL] },
  scheduled: {
    step: 1,
    transitions: ['to_schedule', 'in_progress', 'done', 'canceled'],
    secondary: [{ key: 'start', to: 'in_progress' }, CANCEL],
  },
  in_progress: {
    step: 1,
    transitions: ['to_schedule', 'scheduled', 'on_hold', 'done', 'canceled'],
    secondary: [{ key: 'hold', to: 'on_hold' }, CANCEL],
  },
  on_hold: {
    step: 1,
    transitions: ['to_schedule', 'scheduled', 'in_progress', 'done', 'canceled'],
    secondary: [{ key: 'resume', to: 'in_progress' }, CANCEL],
  },
  done: {
    step: 2,
    transitions: ['in_progress', 'canceled'],
    secondary: [{ key: 'reopen', to: 'in_progress' }, CANCEL],
  },
  canceled: {
    step: -1,
    transitions: ['to_schedule', 'scheduled'],
    secondary: [
      { key: 'reopen', to: 'to_schedule' },
      { key: 'reopen', to: 'scheduled' },
    ],
  },
};

/** A status that came after this version of the till can be shown, but not changed. */
const UNKNOWN_STATUS: StatusRules = { step: -1, transitions: [], secondary: [] };

const rulesOf = (status: string) => (isWorkStatus(status) ? RULES[status] : UNKNOWN_STATUS);

const isWorkStatus = (value: unknown): value is WorkStatus => (WORK_STATUS_ORDER as readonly unknown[]).includes(value);

export const allowedTransitions = (status: string) => rulesOf(status).transitions;

/** What the detail of a work draws. Which of the actions this user may take is for the screen to say. */
export function workStatusPlan(status: string, hasDate: boolean): WorkStatusPlan {
  const { step, secondary } = rulesOf(status);
  return {
    steps: WORK_STEPS.map((key, place) => ({ key, current: place === step, reached: place <= step })),
    showInProgress: status === 'in_progress',
    primary: primaryAction(step, hasDate),
    secondary,
  };
}

function primaryAction(step: number, hasDate: boolean): PrimaryWorkAction | null {
  if (step === 0) return hasDate ? { kind: 'set_status', to: 'scheduled' } : { kind: 'schedule' };
  return step === 1 ? { kind: 'set_status', to: 'done' } : null;
}

/** Reads the statuses of a list or of a text with commas, each once; whatever else is in it is left out. */
export function toWorkStatusArray(value: unknown): WorkStatus[] {
  const candidates: unknown = typeof value === 'string' ? value.split(',') : value;
  return Array.isArray(candidates) ? [...new Set(candidates.filter(isWorkStatus))] : [];
}

import type { RemoteWork } from '../../../../../api/operations/works/works';
import {
  addMinutes,
  wallDiffMinutes,
  wallOfInstant,
  type DayTime,
  type DayTimeWindow,
} from '../../../../../domain/works/times/day-time';
import type { GivenInstant } from '../../../../../domain/works/times/days-in-zone';
import { EMPTY_DRAFT } from '../../../../planning/create/model/work-draft';
import { STEP_PROBLEM_TEXT } from '../../../../planning/create/model/steps';
import { parseRemindDays, remindDaysInvalid, remindDaysText } from '../../../../planning/form/assign/remind-days';
import { hasUnsavedChanges, type WorkFormValues } from '../../../../planning/form/unsaved-changes';
import { proposedEndWall, proposedWindow } from '../../../../planning/form/when/proposed-window';
import type { SectionAccess } from '../../../actions/section-access';
import type { WorkPatch } from '../../section-kit/section-edit';
import { windowInstants } from './window-instants';

export type PatchResult = { ok: true; patch: WorkPatch } | { ok: false; problem: string };

const NOTHING: WorkFormValues = { ...EMPTY_DRAFT, description: '', customerId: null };

export const draftDirty = (from: Partial<WorkFormValues>, to: Partial<WorkFormValues>): boolean =>
  hasUnsavedChanges({ ...NOTHING, ...from }, { ...NOTHING, ...to });

/** The dates that a work has, as far as it has any. */
export interface PlannedTimes {
  start: DayTime | null;
  end: DayTime | null;
}

type PlannedWork = Pick<RemoteWork, 'plannedStartAt' | 'plannedEndAt'>;

export const plannedTimes = (work: PlannedWork, timeZone: string): PlannedTimes => ({
  start: wallOfInstant(work.plannedStartAt, timeZone),
  end: wallOfInstant(work.plannedEndAt, timeZone),
});

/** A work keeps the day it has, even when nobody has said how long it takes. */
export function openingWindow({ start, end }: PlannedTimes, now: GivenInstant, timeZone: string): DayTimeWindow {
  return start ? { start, end: end ?? proposedEndWall(start) } : proposedWindow(now, timeZone);
}

export const quandoDirty = (from: PlannedTimes, { start, end }: DayTimeWindow): boolean =>
  draftDirty({ start: from.start, end: from.end }, { start, end });

/** The work stays as long as it was. */
export function moveStart(window: DayTimeWindow, start: DayTime): DayTimeWindow {
  const length = wallDiffMinutes(window.start, window.end);
  return { start, end: length > 0 ? addMinutes(start, length) : proposedEndWall(start) };
}

export function quandoPatch(window: DayTimeWindow, timeZone: string): PatchResult {
  const when = windowInstants(window, timeZone);
  return when.ok ? { ok: true, patch: { plannedStartAt: when.startAt, plannedEndAt: when.endAt } } : when;
}

interface LavoroDraft {
  title: string;
  description: string;
  performed: string;
}

export const lavoroDraft = ({
  title,
  instructions,
  performedWork,
}: Pick<RemoteWork, 'title' | 'instructions' | 'performedWork'>): LavoroDraft => ({
  title: title?.trim() ?? '',
  description: instructions?.trim() ?? '',
  performed: performedWork ?? '',
});

const differ = (one: string, other: string) => one.trim() !== other.trim();

export const lavoroDirty = (from: LavoroDraft, to: LavoroDraft): boolean =>
  from.title !== to.title || from.description !== to.description || differ(from.performed, to.performed);

export function lavoroPatch(from: LavoroDraft, to: LavoroDraft, access: SectionAccess['lavoro']): PatchResult {
  const patch: WorkPatch = {};
  if (access.instructions && differ(from.title, to.title)) {
    patch.title = to.title.trim();
    if (!patch.title) return { ok: false, problem: "Scrivi il titolo dell'intervento." };
  }
  if (access.instructions && from.description !== to.description) patch.instructions = to.description.trim() || null;
  if (access.performed && differ(from.performed, to.performed)) patch.performedWork = to.performed.trim();
  return { ok: true, patch };
}

export interface TaskLavoroDraft {
  title: string;
  instructions: string;
  /** Null for no checklist. */
  checklistTemplateId: string | null;
}

export const taskLavoroDirty = (from: TaskLavoroDraft, to: TaskLavoroDraft): boolean =>
  differ(from.title, to.title) ||
  differ(from.instructions, to.instructions) ||
  from.checklistTemplateId !== to.checklistTemplateId;

export function taskLavoroPatch(from: TaskLavoroDraft, to: TaskLavoroDraft): PatchResult {
  const [title, instructions] = [to.title.trim(), to.instructions.trim()];
  if (!title && !instructions) return { ok: false, problem: STEP_PROBLEM_TEXT.title_or_instructions_missing };
  const patch: WorkPatch = {};
  if (differ(from.title, title)) patch.title = title || null;
  if (differ(from.instructions, instructions)) patch.instructions = instructions || null;
  if (from.checklistTemplateId !== to.checklistTemplateId) patch.checklistTemplateId = to.checklistTemplateId;
  return { ok: true, patch };
}

/** Days ahead, as they are typed; empty for no reminder. */
interface Reminded {
  remind: string;
}

type TaskTimes = PlannedTimes & Reminded;
type TaskQuandoDraft = DayTimeWindow & Reminded;

/** A day that the task has already isn't changed by whoever opens the editor for the reminder alone. */
export function openTaskQuando(work: PlannedWork & Pick<RemoteWork, 'remindDaysBefore'>, now: Date, timeZone: string) {
  const planned = plannedTimes(work, timeZone);
  const remind = remindDaysText(work.remindDaysBefore);
  const draft: TaskQuandoDraft = { ...openingWindow(planned, now, timeZone), remind };
  const from: TaskTimes = planned.start ? draft : { ...planned, remind };
  return { from, draft };
}

const remindDirty = (from: Reminded, to: Reminded): boolean => differ(from.remind, to.remind);

export const taskQuandoDirty = (from: TaskTimes, to: TaskQuandoDraft): boolean =>
  quandoDirty(from, to) || remindDirty(from, to);

export function taskQuandoPatch(from: TaskTimes, to: TaskQuandoDraft, timeZone: string): PatchResult {
  if (remindDaysInvalid(to.remind)) {
    return { ok: false, problem: 'Il preavviso è un numero intero di giorni, da 0 a 365.' };
  }
  const when: PatchResult = quandoDirty(from, to) ? quandoPatch(to, timeZone) : { ok: true, patch: {} };
  if (!when.ok || !remindDirty(from, to)) return when;
  return { ok: true, patch: { ...when.patch, remindDaysBefore: parseRemindDays(to.remind) } };
}

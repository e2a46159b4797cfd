import { isSameInstant } from '../../../domain/time/wall-clock';
import { billedLineId } from '../../../domain/works/billed-hours';
import type { AnswerValue, FieldLine, FieldWork } from '../../../domain/works/field-work';
import { typedQuantity } from '../../../domain/works/quantities';
import type { WorkGestures } from '../../data/gestures/work-gestures';
import { workLevelGroups } from '../cards/detail-cards';

/** What somebody has typed in a step. */
export type StepInput =
  /** By the line's id, as typed. */
  | { step: 'services'; quantities: Readonly<Record<string, string>> }
  /** By the field's id; null takes the answer back. */
  | { step: 'checklists'; answers: Readonly<Record<string, AnswerValue | null>> }
  /** `lineId` is the service that was chosen for them, where there are several. */
  | { step: 'hours'; startAt: string; endAt: string; segmentId: string | null; lineId?: string | null }
  | { step: 'notes'; body: string; inReport: boolean };

type StepGesture = 'setServiceQuantity' | 'answerChecklist' | 'addSegment' | 'updateSegment' | 'addNote';

export type CompileGesture = {
  [Kind in StepGesture]: { kind: Kind } & Omit<Parameters<WorkGestures[Kind]>[0], 'workId'>;
}[StepGesture];

/** Whose quantity a person counts: the others follow from hours and scans. */
export const isManualQuantityLine = (line: FieldLine): line is FieldLine & { productId: string } =>
  !line.hourly && line.assetIds.length === 0 && line.productId !== null;

/** Only what changes the work; nothing for what can't be read. */
export function compileGestures(work: FieldWork, input: StepInput): CompileGesture[] {
  switch (input.step) {
    case 'services':
      return work.lines.filter(isManualQuantityLine).flatMap((line) => {
        const quantity = typedQuantity(input.quantities[line.id] ?? '', line.uom);
        if (typeof quantity !== 'string' || Number(quantity) === Number(line.quantity ?? Number.NaN)) return [];
        const { id: replacesLineId, productId, name } = line;
        return [{ kind: 'setServiceQuantity', productId, quantity, replacesLineId, name }];
      });
    case 'checklists': {
      const fields = workLevelGroups(work).flatMap(({ checklist }) => checklist.fields);
      const stored = new Map(fields.map(({ fieldId, answer }) => [fieldId, answer?.value ?? null]));
      const answers = Object.entries(input.answers)
        .filter(([id, value]) => stored.has(id) && JSON.stringify(value) !== JSON.stringify(stored.get(id)))
        .map(([fieldId, value]) => ({ fieldId, value }));
      return answers.length > 0 ? [{ kind: 'answerChecklist', answers }] : [];
    }
    case 'hours': {
      const { startAt, endAt, segmentId, lineId } = input;
      if (!(Date.parse(endAt) > Date.parse(startAt))) return [];
      const segment = work.segments.find(({ id }) => id === segmentId);
      const workProductId = billedLineId(work.lines, segment, lineId);
      if (!segment) return [{ kind: 'addSegment', startAt, endAt, workProductId }];
      const isBilledSo = workProductId === null || workProductId === segment.workProductId;
      if (isBilledSo && isSameInstant(segment.startAt, startAt) && isSameInstant(segment.endAt, endAt)) return [];
      return [{ kind: 'updateSegment', id: segment.id, startAt, endAt, ...(!isBilledSo && { workProductId }) }];
    }
    case 'notes': {
      const body = input.body.trim();
      return body ? [{ kind: 'addNote', body, inReport: input.inReport }] : [];
    }
  }
}

/** In their order, all of them or none. */
export function runCompileGestures(gestures: WorkGestures, workId: string, list: readonly CompileGesture[]): void {
  gestures.together(() => {
    for (const { kind, ...given } of list) (gestures[kind] as (given: object) => unknown)({ ...given, workId });
  });
}

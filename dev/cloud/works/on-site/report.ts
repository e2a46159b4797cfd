/*
 * Composes the text that a customer gets about a work and sends it as an email. reportText puts
 * the written account before what composeWorkReport makes of the answers and notes, and gives null
 * when there is nothing to say. sendWorkReport sends only for a finished work with a text and a
 * contact to send it to.
 */
import { composeWorkReport, type ReportField } from '../../../../src/domain/works/report/work-report';
import { type AtLocation } from '../../at-location';
import type { CloudContext } from '../../context';
import type { CloudState } from '../../state';
import type { ChecklistAnswerRecord, WorkRecord } from '../records';
import { openWork, refuseWork } from '../work';

/**
 * Needs at least one answer, which the grouping in reportText ensures. The first answer's copy of
 * the question gives label, unit and phrases for the whole group.
 */
function reportField(state: CloudState, answers: readonly ChecklistAnswerRecord[]): ReportField {
  const { label, kind, unit, reportPhrases } = answers[0]!.field;
  return {
    label,
    kind: kind.toLowerCase() as ReportField['kind'],
    unit,
    phrases: reportPhrases ?? {},
    answers: answers.map(({ assetId, value }) => ({ assetCode: state.assets.get(assetId)?.code ?? null, value })),
  };
}

/** What the customer reads: what was written about the work, then its answers and the notes meant for the report. */
export function reportText(state: CloudState, work: WorkRecord): string | null {
  // Grouped by field, so a question answered for three assets becomes one field with three
  // answers, told apart by asset code.
  const answers = Map.groupBy(state.checklistAnswers.where('workId', work.id), ({ fieldId }) => fieldId);
  const told = composeWorkReport(
    [...answers.values()].map((ofField) => reportField(state, ofField)),
    work.notes,
  );
  // Parts that are blank are dropped before joining, so no stray line break remains; if neither
  // part is left the result is null.
  return [work.performedWork?.trim(), told].filter(Boolean).join('\n') || null;
}

export function sendWorkReport({ locationId, workId }: AtLocation & { workId: string }, context: CloudContext) {
  const { state, clock } = context;
  const { work } = openWork(context, locationId, workId, 'send');
  // Tasks and works without a customer have their own refusals. The status, the address and the
  // text share the one below.
  if (work.kind === 'TASK') throw refuseWork('work_task_not_allowed');
  if (work.customerId === null) throw refuseWork('work_customer_required');
  // Takes the first contact that has an email, passing over those without one.
  const inbox = state.contacts.where('customerId', work.customerId).find(({ email }) => email);
  const body = reportText(state, work);
  if (work.status !== 'done' || !inbox?.email || !body) throw refuseWork('work_report_not_ready');
  const subject = `Rapporto dell’intervento #${work.number}`;
  // The email is put into the state first, and what was stored is then published for the location.
  context.publish(
    'workReportSent',
    locationId,
    state.emails.put({ id: clock.newId(), to: inbox.email, subject, body }),
  );
  return true;
}

import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { GraphqlRequestError } from '../../../api/graphql-executor';
import type { CommandKind } from '../../../domain/commands/command-kinds';
import type { RefusalTable } from '../../../domain/commands/refusal-table';
import { log } from '../../../platform/log';
import type { CommandSender } from '../../../sync/send/command-sender';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { pendingKinds } from '../../../sync/outbox/queue/outbox-queries';
import { FIELD_WORK_RULES, WHOLE_WORK_RULES } from '../../../sync/refusals/work-rules';
import { discardWorkQueueIssue } from '../stuck/settle-issue';
import { workQueueIssues } from '../stuck/work-queue-issues';
import { openPhoneWithCloud, type PhoneWithCloud } from '../technician-fixture';

let phone: PhoneWithCloud;
const at = (minutes: number) => new Date(Date.parse('2026-03-06T00:00:00.000Z') + minutes * 60_000).toISOString();

const GESTURES: Partial<Record<CommandKind, (workId: string, minutes: number) => unknown>> = {
  addWorkNote: (workId) => phone.gestures.addNote({ workId, body: 'Prima', inReport: true }),
  addWorkSegment: (workId, minutes) =>
    phone.gestures.addSegment({ workId, startAt: at(minutes), endAt: at(minutes + 1) }),
  updateWorkSegment: (workId) => phone.gestures.updateSegment({ id: `${workId}-ore`, workId, note: 'Corrette' }),
  deleteWorkSegment: (workId) => phone.gestures.deleteSegment(`${workId}-ore`, workId),
  addWorkProduct: (workId) => phone.gestures.setServiceQuantity({ workId, productId: 'filtro', quantity: '1' }),
  changeWorkStatus: (workId) => phone.gestures.changeStatus({ workId, status: 'in_progress' }),
  answerWorkChecklist: (workId) =>
    phone.gestures.answerChecklist({ workId, answers: [{ fieldId: 'furgone-5', value: 'Tutto a posto' }] }),
  recordAssetScan: (workId) =>
    phone.gestures.recordScan({
      workId,
      assetId: 'caf-001',
      workProductId: `${workId}-tubo`,
      kind: 'WORK',
      method: 'QR',
      fix: null,
    }),
  setWorkSignature: (workId) => phone.gestures.setSignature({ workId, signerName: 'Gino' }),
  requestWorkDeadlineExtension: (workId) => phone.gestures.requestExtension({ workId, reason: 'OTHER' }),
};
const KINDS = Object.keys(GESTURES) as CommandKind[];

/** Each rule with the kinds for which it means something of its own, and with one of the others. */
const CASES = Object.entries(FIELD_WORK_RULES as RefusalTable<string>).flatMap(([rule, line], index) => {
  const named = KINDS.filter((kind) => typeof line !== 'string' && kind in line);
  const others = KINDS.filter((kind) => !named.includes(kind));
  return [...named, others[index % others.length]!].map((kind) => ({ rule, kind, workId: `${rule} ${kind}` }));
});

/** As many works as there are cases, each with a gesture that the cloud refuses once, and hours, a note and "Fatto" behind. */
beforeAll(async () => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  phone = openPhoneWithCloud();
  const { state } = phone.cloud;
  const work = state.works.get('int-in-due')!;
  state.customers.put({ ...state.customers.get(work.customerId!)!, kind: 'fiscal' });
  const fields = state.checklistTemplates.get('furgone')!.fields.filter(({ required }) => !required);
  state.checklistTemplates.put({ ...state.checklistTemplates.get('furgone')!, fields });
  for (const [place, { workId }] of CASES.entries()) {
    const [start, end] = [at(place * 20), at(place * 20 + 1)];
    state.works.put({ ...work, id: workId, assignedStaffIds: ['dip-bruno'], checklistTemplateId: 'furgone' });
    state.workLines.put({ ...state.workLines.get('int-in-due-tubo')!, id: `${workId}-tubo`, workId });
    const segment = { ...state.workSegments.get('int-in-due-ore-1')!, workProductId: null, staffMemberId: 'dip-bruno' };
    state.workSegments.put({ ...segment, id: `${workId}-ore`, workId, startAt: start, endAt: end });
  }
  await phone.pull();

  const { sendWork } = phone.sender;
  const left = new Map(CASES.map(({ rule, kind, workId }) => [`${kind} ${workLaneOf(workId)}`, rule]));
  phone.sender.sendWork = (sender, db, command, options) => {
    const first = `${command.kind} ${command.orderId}`;
    const execute: CommandSender['execute'] = async (...call) => {
      const rule = left.get(first);
      if (!left.delete(first)) return sender.execute(...call);
      const refused = { serverAnswered: true, code: 'WORK_VALIDATION_ERROR', extensions: { rule } };
      throw new GraphqlRequestError('refused', refused);
    };
    return sendWork!({ ...sender, execute }, db, command, options);
  };
  for (const [place, { kind, workId }] of CASES.entries()) {
    GESTURES[kind]!(workId, place * 20 + 5);
    phone.gestures.addSegment({ workId, startAt: at(place * 20 + 10), endAt: at(place * 20 + 11) });
    phone.gestures.addNote({ workId, body: 'Finito', inReport: false });
    phone.gestures.changeStatus({ workId, status: 'done' });
  }
  for (let turn = 0; turn < 4; turn++) await phone.sendAllThereIs();
});
afterAll(() => void vi.restoreAllMocks());

it.each(CASES)('$rule for $kind holds up no hours, no note and no "Fatto"', async ({ rule, workId }) => {
  const issues = () => workQueueIssues(phone.db).filter((issue) => issue.workId === workId);
  if (WHOLE_WORK_RULES.some((whole) => whole === rule)) expect(issues()).toHaveLength(1);
  else {
    const work = await phone.inCloud(workId);
    expect(work).toMatchObject({ status: 'done' });
    expect(work.notes.map(({ body }) => body)).toContain('Finito');
    expect(work.segments.length).toBeGreaterThan(0);
  }
  // What is said of it is a sentence of its own, and settles it.
  expect(
    issues()
      .map(({ text }) => text)
      .join(),
  ).not.toMatch('ha rifiutato questo gesto');
  for (const issue of issues()) discardWorkQueueIssue(phone.db, issue);
  expect([issues(), pendingKinds(phone.db, workLaneOf(workId))]).toEqual([[], []]);
});

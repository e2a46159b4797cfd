import type { GraphqlExecutor, OperationDocument } from '../../../api/graphql-executor';
import { oncePerInput } from '../../../api/once-per-input';
import {
  PosAddWorkNoteDocument,
  PosAddWorkProductDocument,
  PosAddWorkSegmentDocument,
  PosAnswerWorkChecklistDocument,
  PosCancelWorkDocument,
  PosChangeWorkStatusDocument,
  PosCreateRecurringWorksDocument,
  PosCreateWorkDocument,
  PosDeleteWorkSegmentDocument,
  PosRecordWorkDocument,
  PosRemoveWorkProductDocument,
  PosSendMyWorkReportDocument,
  PosSplitWorkProductAtHourBankDocument,
  PosUpdateWorkDocument,
  PosUpdateWorkSegmentDocument,
  type ChangeWorkStatusInput,
  type GivenAnswer,
  type RecordWorkInput,
} from '../../../api/operations/works/work-changes';
import {
  PosCreateMyAddressDocument,
  PosCreateMyLiteCustomerDocument,
  PosCreateOfficeAddressDocument,
  PosCreateOfficeLiteCustomerDocument,
  PosOfficeCustomerAddressesDocument,
  PosPromoteMyCustomerDocument,
  PosPromoteOfficeCustomerDocument,
  type CustomerAddressInput,
  type LiteCustomerInput,
  type MyChangedCustomer,
  type NewCustomerAddress,
  type PromoteCustomerInput,
} from '../../../api/operations/works/work-customers';
import {
  PosWorkDocument,
  type RemoteLine,
  type RemoteSegment,
  type RemoteWork,
} from '../../../api/operations/works/works';
import { billedLineId, unbilledHours } from '../../../domain/works/billed-hours';
import { tellingSignatures } from './missing-signatures';
import { officeCustomerItems } from './office-customers';

interface CustomerMutations {
  createLiteCustomer(input: LiteCustomerInput): Promise<MyChangedCustomer>;
  createCustomerAddress(input: CustomerAddressInput): Promise<NewCustomerAddress>;
  promoteCustomer(input: PromoteCustomerInput): Promise<{ id: string }>;
}

type Send = ReturnType<typeof oncePerInput>;

const myCustomerMutations = (send: Send, locationId: string): CustomerMutations => ({
  createLiteCustomer: (input) => send(PosCreateMyLiteCustomerDocument, { locationId, input }),
  createCustomerAddress: (input) => send(PosCreateMyAddressDocument, { locationId, input }),
  promoteCustomer: (input) => send(PosPromoteMyCustomerDocument, { locationId, input }),
});

const officeCustomerMutations = (send: Send, locationId: string, executor: GraphqlExecutor): CustomerMutations => ({
  createLiteCustomer: (input) =>
    send(PosCreateOfficeLiteCustomerDocument, { input: { ...input, locationId } }, async (customer) => {
      const of = { locationId, customerId: customer.id };
      const { addresses } = await executor.execute(PosOfficeCustomerAddressesDocument, of);
      const [item] = officeCustomerItems([customer], addresses);
      if (!item) throw new Error('cliente creato senza risposta');
      return item;
    }),
  createCustomerAddress: (input) => send(PosCreateOfficeAddressDocument, { input: { ...input, locationId } }),
  promoteCustomer: (input) => send(PosPromoteOfficeCustomerDocument, { input: { ...input, locationId } }),
});

/** Who was to do a work when somebody began to choose, and who is now. */
export interface StaffChange {
  before: readonly string[];
  chosen: readonly string[];
}

/** Hours that a service has taken. */
export interface BilledHours {
  segments: readonly RemoteSegment[];
  service: string;
}

/** What the pages of works change at once, over the network: each answers what the cloud says of it, or fails. */
export function workMutations(executor: GraphqlExecutor, locationId: string, office: boolean) {
  const send = oncePerInput(executor);
  const withInput =
    <Input, Answer>(document: OperationDocument<Record<string, Answer>, { locationId: string; input: Input }>) =>
    (input: Input): Promise<Answer> =>
      send(document, { locationId, input });
  const byId =
    <Answer>(document: OperationDocument<Record<string, Answer>, { locationId: string; id: string }>) =>
    (id: string): Promise<Answer> =>
      send(document, { locationId, id });
  const addNote = withInput(PosAddWorkNoteDocument);
  const answer = withInput(PosAnswerWorkChecklistDocument);
  const updateWork = withInput(PosUpdateWorkDocument);
  const changeStatus = withInput(PosChangeWorkStatusDocument);
  const recordWork = withInput(PosRecordWorkDocument);
  const updateWorkSegment = withInput(PosUpdateWorkSegmentDocument);
  const workNow = async (id: string) => (await executor.execute(PosWorkDocument, { locationId, id })).work;

  return {
    createWork: withInput(PosCreateWorkDocument),
    updateWork,
    /** The cloud takes the whole list: whoever was sent along since the page was read is still on it. */
    async changeStaff(id: string, { before, chosen }: StaffChange) {
      const work = await workNow(id);
      const known = work?.assignedStaffIds ?? before;
      const stay = known.filter((staffId) => chosen.includes(staffId) || !before.includes(staffId));
      const come = chosen.filter((staffId) => !before.includes(staffId) && !known.includes(staffId));
      return updateWork({ id, assignedStaffIds: [...stay, ...come] });
    },
    /**
     * The work as it is now, if others have changed one of these since somebody was shown it: nobody tells a page. Who wanted the
     * same isn't in the way.
     */
    async changedByOthers(shown: RemoteWork, wanted: Partial<RemoteWork>): Promise<RemoteWork | null> {
      const work = await workNow(shown.id);
      const names = Object.keys(wanted) as (keyof RemoteWork)[];
      return work && names.some((name) => work[name] !== shown[name] && work[name] !== wanted[name]) ? work : null;
    },
    workNow,
    linesNow: async (id: string): Promise<readonly RemoteLine[]> => (await workNow(id))?.lines ?? [],
    /**
     * What has become of a line or hours since somebody was shown them: nobody tells a page what others change. In the place of a
     * line there may be one that wasn't among the `known` ones.
     */
    async partNow<Part extends RemoteLine | RemoteSegment>(
      workId: string,
      shown: Part,
      known: readonly RemoteLine[],
    ): Promise<Part | null> {
      const work = await workNow(workId);
      const lines = work?.lines ?? [];
      const isInPlace = ({ id, productId }: RemoteLine) =>
        'productId' in shown && productId === shown.productId && !known.some((line) => line.id === id);
      const same = [...lines, ...(work?.segments ?? [])].find(({ id }) => id === shown.id);
      return (same ?? lines.find(isInPlace) ?? null) as Part | null;
    },
    /**
     * The only service that is counted from hours takes those that are on none, whichever came first. Answers what it has
     * taken. Where two could, somebody has to choose.
     */
    async billHours(workId: string): Promise<BilledHours | null> {
      const work = await workNow(workId);
      const lineId = work && billedLineId(work.lines, null);
      const segments = lineId ? unbilledHours(work.lines, work.segments) : [];
      for (const { id } of segments) await updateWorkSegment({ id, workProductId: lineId! });
      const service = work?.lines.find(({ id }) => id === lineId)?.name;
      return segments.length > 0 ? { segments, service: service! } : null;
    },
    changeWorkStatus: (input: ChangeWorkStatusInput) =>
      changeStatus(input).catch(tellingSignatures(executor, locationId, input.id)),
    recordWork: (input: RecordWorkInput) =>
      recordWork(input).catch(tellingSignatures(executor, locationId, input.workId)),
    cancelWork: byId(PosCancelWorkDocument),
    addWorkSegment: withInput(PosAddWorkSegmentDocument),
    updateWorkSegment,
    deleteWorkSegment: byId(PosDeleteWorkSegmentDocument),
    addWorkProduct: withInput(PosAddWorkProductDocument),
    removeWorkProduct: byId(PosRemoveWorkProductDocument),
    splitWorkProductAtHourBank: byId(PosSplitWorkProductAtHourBankDocument),
    addWorkNote: (workId: string, body: string) => addNote({ id: workId, body }),
    answerChecklist: (workId: string, answers: readonly GivenAnswer[]) =>
      answer({ workId, answers: answers.map(({ fieldId, value }) => ({ fieldId, value })) }),
    createRecurringWorks: withInput(PosCreateRecurringWorksDocument),
    sendReport: (workId: string) => send(PosSendMyWorkReportDocument, { locationId, workId }),
    ...(office ? officeCustomerMutations(send, locationId, executor) : myCustomerMutations(send, locationId)),
  };
}

export type WorkMutations = ReturnType<typeof workMutations>;

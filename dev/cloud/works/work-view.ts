/*
 * Turns a work's record into the object that a GraphQL query reads. The record's own fields are
 * spread first, and the members after them replace those of the same name or add what is looked up
 * or counted. Many are functions, which GraphQL's default resolver calls when the field is asked
 * for, so a list of works doesn't pay for checklists or amounts that nobody reads.
 */
import type { CloudContext } from '../context';
import { addressView, contactView } from '../customers/view';
import { deadlineOf, isOverdue } from './deadline';
import { reportText } from './on-site/report';
import { answeredFields, checklistsOf, missingAssetIds, WHOLE_WORK } from './on-site/checklists';
import { amountOf, coveredHours, lineView, secondsOf } from './on-site/quantities';
import type { ChecklistAnswerRecord, WorkRecord } from './records';
import { scopeOf } from './rights';

/** A work as it is answered. What takes counting is counted only when somebody asks for it. */
export function workView(work: WorkRecord, context: CloudContext) {
  const { state } = context;
  const { id, locationId, customerId } = work;
  // Instants in one ISO format sort as text in order of time.
  const segments = () => state.workSegments.where('workId', id).toSorted((a, b) => (a.startAt < b.startAt ? -1 : 1));
  const checklists = () => checklistsOf(state, work);
  // A list filled in per asset has no single answer to show, so its fields come with a null one;
  // the answers stand in assetChecklists.
  const fieldsOf = (group: ReturnType<typeof checklists>[number]) =>
    group.perAsset
      ? group.template.fields.map((field) => ({ ...field, fieldId: field.id, answer: null }))
      : answeredFields(state, id, WHOLE_WORK, group.template);
  // Checklists and assets refer to a service, but the answer names the line that carries it: the
  // first with that service, or null when there is none.
  const lineOf = (serviceId: string | null) =>
    state.workLines.where('workId', id).find((line) => line.serviceId === serviceId)?.id ?? null;

  return {
    ...work,
    businessId: () => state.locations.get(locationId)!.businessId,
    address: () => {
      const address = state.addresses.get(work.addressId);
      return address ? addressView(address) : null;
    },
    contacts: () =>
      customerId === null
        ? []
        : state.contacts.where('customerId', customerId).map((contact) => contactView(contact, context)),
    contract: () => state.contracts.get(work.contractId) ?? null,
    coveredHours: () => coveredHours(state, work),
    assignedStaff: () => work.assignedStaffIds.map((staffId) => state.staffMembers.get(staffId)),
    // Whoever reads without the office's scope gets null even for a job that is done.
    doneAt: () => (scopeOf(context, locationId, work.kind, 'read') === 'office' ? work.doneAt : null),
    totalSeconds: () => secondsOf(segments()),
    customerSignerName: work.signature?.signerName ?? null,
    reportText: () => reportText(state, work),
    closeDeadlineAt: () => deadlineOf(state, work),
    closeBlocked: () => isOverdue(context, work),
    deadlineExtensions: work.extensions,
    notes: () => work.notes.map((note) => ({ ...note, authorName: nameOf(context, note.authorUserId) })),
    segments,
    lines: () => state.workLines.where('workId', id).map((line) => lineView(state, line)),
    amount: () => amountOf(state, id),
    // Gives just the list whose source is MANUAL, or null; checklists gives it beside those from
    // other sources.
    checklist: () => {
      const chosen = checklists().find(({ source }) => source === 'MANUAL');
      return chosen ? { fields: fieldsOf(chosen) } : null;
    },
    checklists: () =>
      checklists().map((group) => ({
        templateId: group.template.id,
        name: group.template.name,
        source: group.source,
        perAsset: group.perAsset,
        workProductIds: group.serviceIds.map(lineOf),
        checklist: { fields: fieldsOf(group) },
      })),
    // Built from the answers, so an asset that nobody has answered about isn't here. A group holds
    // at least one answer, and its three ids are the same throughout, which is why the first can
    // speak for it.
    assetChecklists: () =>
      groupedByAsset(state.checklistAnswers.where('workId', id)).map((answers) => {
        const { assetId, serviceId, templateId } = answers[0]!;
        const template = state.checklistTemplates.get(templateId)!;
        const fields = answeredFields(state, id, { assetId, serviceId }, template);
        return { assetId, templateId, workProductId: lineOf(serviceId), checklist: { fields } };
      }),
    // With 3 assets and 1 missing, 2 are done. Photos are counted one by one, not by answer: two
    // answers with 2 and 1 make 3.
    assetProgress: () => ({
      expected: work.assets.length,
      done: work.assets.length - missingAssetIds(state, work).length,
      photos: state.checklistAnswers
        .where('workId', id)
        .filter(({ field }) => field.kind === 'PHOTO')
        .reduce((count, { value }) => count + value.length, 0),
    }),
    expectedAssets: () =>
      work.assets.map(({ assetId, serviceId, scanned, destination }) => {
        const { code, shortLinkCode, productId } = state.assets.get(assetId)!;
        return { assetId, code, shortLinkCode, productId, workProductId: lineOf(serviceId), scanned, destination };
      }),
  };
}

/**
 * Leaves out a missing part: a user with just a last name is called by that, and an unknown user
 * gives null.
 */
function nameOf({ state }: CloudContext, userId: string): string | null {
  const user = state.users.get(userId);
  return [user?.firstName, user?.lastName].filter(Boolean).join(' ') || null;
}

/** The answers about each asset, one list for each service that asked. */
function groupedByAsset(answers: readonly ChecklistAnswerRecord[]): ChecklistAnswerRecord[][] {
  const ofAssets = answers.filter(({ assetId }) => assetId !== null);
  const groups = Map.groupBy(ofAssets, ({ assetId, serviceId, templateId }) => `${assetId}/${serviceId}/${templateId}`);
  return [...groups.values()];
}

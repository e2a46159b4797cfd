/*
 * Joins the queries and mutations about works to the functions that carry them out, each with the
 * rights it needs. Where a function hands back work records, workOf or worksOf turns them into
 * views for the person asking; functions such as addWorkSegment are joined directly and their
 * answer goes out as it is. Short reads of one location's staff, tags, services and templates are
 * written out here, straight from the state.
 */
import { type AtLocation } from '../at-location';
import type { CloudModule } from '../cloud-module';
import type { CloudContext } from '../context';
import { answerAssetChecklist, answerChecklist } from './on-site/answers';
import { addWorkProductAsset, placeAssetByCensus, recordAssetScan, setWorkAssetDestination } from './on-site/assets';
import { addWorkSegment, deleteWorkSegment, updateWorkSegment } from './on-site/hours';
import { addWorkProduct, removeWorkProduct, splitAtHourBank } from './on-site/lines';
import { recordWork } from './on-site/record-work';
import { sendWorkReport } from './on-site/report';
import { cancelWork, changeWorkStatus } from './on-site/status';
import { addWorkNote, requestExtension, setWorkSignature } from './on-site/told';
import { findWorks, myWorkBlock, myWorks, myWorkSegments, visibleWorks } from './planning/list';
import { createWork, updateWork } from './planning/plan';
import { createSeries, previewSeries } from './planning/series';
import { archiveTemplate, deleteTemplate, saveTemplate, templateView } from './planning/templates';
import type { WorkRecord, WorkServiceRecord } from './records';
import { READS_WORKS } from './rights';
import { staffMemberOf } from './work';
import { workView } from './work-view';

/** A change of a work, which answers it as it is now. */
const workOf = <Args>(change: (args: Args, context: CloudContext) => WorkRecord) => ({
  needs: READS_WORKS,
  // The view is made from the record that the change returns, so a change must hand back the new
  // record and not the one it started from.
  resolve: (args: Args, context: CloudContext) => workView(change(args, context), context),
});

/**
 * The same for functions that answer several works. It serves searches as well as createSeries,
 * which returns the works it made.
 */
const worksOf = <Args>(find: (args: Args, context: CloudContext) => WorkRecord[]) => ({
  needs: READS_WORKS,
  // The order of the found works is kept, so sorting is up to the function that finds them.
  resolve: (args: Args, context: CloudContext) => find(args, context).map((work) => workView(work, context)),
});

/**
 * The record's id goes out as productId, the name that the inputs for recording hours and adding
 * lines use; the other fields pass unchanged.
 */
const catalogItem = ({ id, ...service }: WorkServiceRecord) => ({ ...service, productId: id });

/**
 * One list for saving, archiving and deleting, so that the three can't drift apart in what they
 * ask for.
 */
const WRITES_TEMPLATES = ['tasks.write', 'work.write'] as const;

// Who may do what depends on the kind of the work and on whose it is: each change asks for that itself.
export const worksModule: CloudModule = {
  Query: {
    myStaffMemberId: {
      needs: null,
      // Null rather than a refusal for somebody who isn't on the staff of this location.
      resolve: ({ locationId }: AtLocation, context) => staffMemberOf(context, locationId)?.id ?? null,
    },
    myWorkBlock: { needs: READS_WORKS, resolve: myWorkBlock },
    myWorkSegments: { needs: READS_WORKS, resolve: myWorkSegments },
    myWorks: worksOf(myWorks),
    works: worksOf(findWorks),
    worksCount: {
      needs: READS_WORKS,
      // Counts through the same search as the works query, so both agree for the same filter; no
      // views are built for it.
      resolve: (args: Parameters<typeof findWorks>[0], context) => findWorks(args, context).length,
    },
    work: {
      needs: READS_WORKS,
      // Searches the works visible to this person instead of fetching by id, so a hidden work and
      // one that doesn't exist both answer null.
      resolve: ({ locationId, id }: AtLocation & { id: string }, context) => {
        const work = visibleWorks(context, locationId).find((visible) => visible.id === id);
        return work ? workView(work, context) : null;
      },
    },
    staffMembers: {
      needs: ['staff.read', 'workSelf.assignOthers'],
      resolve: ({ locationId }: AtLocation, { state }) => state.staffMembers.where('locationId', locationId),
    },
    workTags: {
      needs: READS_WORKS,
      resolve: ({ locationId }: AtLocation, { state }) => state.workTags.where('locationId', locationId),
    },
    workCatalog: {
      needs: READS_WORKS,
      resolve: ({ locationId }: AtLocation, { state }) => {
        const services = state.workServices.where('locationId', locationId);
        // With no service at all at the location the price list counts as missing, and the items
        // are an empty list.
        return { priceListMissing: services.length === 0, items: services.map(catalogItem) };
      },
    },
    previewRecurringWorks: { needs: 'tasks.write', resolve: previewSeries },
    checklistTemplates: {
      needs: READS_WORKS,
      // Archived templates are left out unless includeArchived is true.
      resolve: ({ locationId, includeArchived }: AtLocation & { includeArchived: boolean }, context) =>
        context.state.checklistTemplates
          .where('locationId', locationId)
          .filter(({ archivedAt }) => includeArchived || archivedAt === null)
          .map((template) => templateView(template, context)),
    },
    checklistTemplate: {
      needs: READS_WORKS,
      resolve: ({ locationId, id }: AtLocation & { id: string }, context) => {
        const template = context.state.checklistTemplates.get(id);
        // Ids are looked up across all locations, hence the comparison: a template of another
        // location answers null, just like an unknown id.
        return template?.locationId === locationId ? templateView(template, context) : null;
      },
    },
  },
  Mutation: {
    createWork: workOf(createWork),
    updateWork: workOf(updateWork),
    recordWork: workOf(recordWork),
    createRecurringWorks: worksOf(createSeries),
    saveChecklistTemplate: { needs: WRITES_TEMPLATES, resolve: saveTemplate },
    archiveChecklistTemplate: { needs: WRITES_TEMPLATES, resolve: archiveTemplate },
    deleteChecklistTemplate: { needs: WRITES_TEMPLATES, resolve: deleteTemplate },
    changeWorkStatus: workOf(changeWorkStatus),
    cancelWork: workOf(cancelWork),
    addWorkSegment: { needs: READS_WORKS, resolve: addWorkSegment },
    updateWorkSegment: { needs: READS_WORKS, resolve: updateWorkSegment },
    deleteWorkSegment: { needs: READS_WORKS, resolve: deleteWorkSegment },
    addWorkProduct: { needs: READS_WORKS, resolve: addWorkProduct },
    removeWorkProduct: { needs: READS_WORKS, resolve: removeWorkProduct },
    splitWorkProductAtHourBank: { needs: READS_WORKS, resolve: splitAtHourBank },
    addWorkNote: workOf(addWorkNote),
    answerWorkChecklist: { needs: READS_WORKS, resolve: answerChecklist },
    answerWorkAssetChecklist: { needs: READS_WORKS, resolve: answerAssetChecklist },
    recordAssetScan: { needs: null, resolve: recordAssetScan },
    addWorkProductAsset: { needs: READS_WORKS, resolve: addWorkProductAsset },
    setWorkAssetDestination: workOf(setWorkAssetDestination),
    placeAssetByCensus: { needs: null, resolve: placeAssetByCensus },
    setWorkSignature: workOf(setWorkSignature),
    requestWorkDeadlineExtension: { needs: READS_WORKS, resolve: requestExtension },
    sendMyWorkReport: { needs: READS_WORKS, resolve: sendWorkReport },
  },
};

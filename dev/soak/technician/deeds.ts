/*
 * Acts out what a technician does with one work open on the phone, through the app's own gestures
 * and its rules for what is allowed or missing. doSomething tries the allowed deeds in random
 * order until one has an effect, finish repeats the needed ones until nothing is missing and
 * closes the work, and tellHours turns ended visits from the diary into recorded hours. The work
 * handed in is a snapshot, so whoever makes several gestures in a row reads it again from the
 * local database. The diary's isTold marks are shared state that deeds both set and take back.
 */
import type { WorkCapabilities } from '../../../src/domain/works/capabilities';
import type { AnswerValue, FieldChecklistField, FieldWork } from '../../../src/domain/works/field-work';
import type { DocumentFiles } from '../../../src/platform/documents/documents';
import { newId } from '../../../src/platform/random/new-id';
import type { LocalDb } from '../../../src/store/local-db';
import { houseNow } from '../../../src/store/server-clock';
import { assetQuestions } from '../../../src/works/compile/assets/asset-questions';
import { workLevelGroups } from '../../../src/works/compile/cards/detail-cards';
import {
  compileGestures,
  isManualQuantityLine,
  runCompileGestures,
  type StepInput,
} from '../../../src/works/compile/gestures/compile-gestures';
import { allowedSteps, type CompileStepId } from '../../../src/works/compile/compile-steps';
import { isAskedForHours, ownHoursOf } from '../../../src/works/compile/hours/own-hours';
import { doneAssetIds } from '../../../src/works/data/assets/done-assets';
import { judgeScan } from '../../../src/works/data/assets/judge-scan';
import type { WorkGestures } from '../../../src/works/data/gestures/work-gestures';
import { overlap, proposedHours } from '../../../src/works/data/hours/overlaps';
import { ownSegments, type OwnSegment } from '../../../src/works/data/hours/own-segments';
import { FIELD_MEDIA_FOLDER } from '../../../src/works/data/media/field-media-files';
import { mediaPlaceholder } from '../../../src/works/data/media/placeholder';
import { readWorkCustomers } from '../../../src/works/data/store/work-customers';
import { notDoneReason } from '../../../src/works/compile/summary/not-done-reason';
import { findAssetByCode } from '../../../src/works/data/store/field-assets';
import { readFieldWork, readLocationFieldWorks } from '../../../src/works/data/store/field-works';
import { workStatusPlan } from '../../../src/domain/works/work-status';
import { canRequestExtension, EXTENSION_REASONS } from '../../../src/works/detail/actions/extensions';
import type { Dice } from '../clockwork/dice';

import { dayOf, ROME, type Diary, type EndedVisit } from './diary';
import { HOUSE } from '../people/menu';
import { MINUTE } from '../clockwork/timeline';

/** Somebody with a work open on their phone. */
export interface OnSite {
  db: LocalDb;
  dice: Dice;
  gestures: WorkGestures;
  files: DocumentFiles;
  staffId: string;
  /**
   * As it was when read: gestures don't show in it, and finish and tellHours replace it with a
   * fresh copy.
   */
  work: FieldWork;
  diary: Diary;
  /** What they may do on works of this kind. */
  caps: WorkCapabilities;
}

/** Something that one does on site. False when there was nothing to do. */
type Deed = (at: OnSite) => unknown;

/**
 * An input that compiles to no gestures answers false, which sends doSomething on to another step.
 */
const confirm = ({ gestures, work }: OnSite, input: StepInput): boolean => {
  const list = compileGestures(work, input);
  runCompileGestures(gestures, work.id, list);
  return list.length > 0;
};

/**
 * Null means that the kind can't be answered from dice alone, and isGiven drops it: pictures need
 * a file, which shoot makes. Numbers are given as text, so a 4 becomes "4.5".
 */
const INVENTED: Record<FieldChecklistField['kind'], (dice: Dice, field: FieldChecklistField) => AnswerValue | null> = {
  YES_NO: (dice) => dice.oneOf(['yes', 'no', 'na']),
  NUMBER: (dice) => `${dice.between(1, 9)}.5`,
  TEXT: (dice) => `Visto ${dice.between(1, 1000)} «volte»`,
  CHOICE: (dice, { options }) => dice.oneOf(options),
  MULTI_CHOICE: (dice, { options }) => options.filter(() => dice.falls(0.5)),
  PHOTO: () => null,
  SIGNATURE: () => null,
};

const instant = (ms: number) => new Date(ms).toISOString();
export const timesOf = ({ startAt, endAt }: EndedVisit) => ({ startAt: instant(startAt), endAt: instant(endAt) });

/**
 * The hours as the page proposes them, which people take as they are before they leave, and in the evening for what was planned.
 * They know better where it has nothing to propose, and as long as they remember when they left.
 */
function hoursToTell({ db, work, staffId }: OnSite, visit: EndedVisit) {
  const now = houseNow();
  const works = readLocationFieldWorks(db, HOUSE);
  // Includes hours already told on this very work, whereas the plans below leave this work out.
  const others = ownSegments(works, staffId);
  const otherPlans = works.filter(({ id }) => id !== work.id);
  const proposed = proposedHours(now, ROME, others, work.plannedStartAt, work.plannedEndAt, otherPlans);
  const agoMs = Math.abs(now.getTime() - visit.endAt);
  const wasPlanned = work.plannedStartAt !== null && dayOf(Date.parse(work.plannedStartAt)) === dayOf(visit.startAt);
  // Say they left at 18:00 a work planned for that day. Telling at 18:05 they take the proposal,
  // at 19:00 they still remember and tell the visit itself, at 19:30 they take the proposal again,
  // and on the next day they tell the visit. A proposal that is empty or runs backwards is not
  // taken.
  const isTaken =
    agoMs < 10 * MINUTE || (wasPlanned && agoMs > 70 * MINUTE && dayOf(now.getTime()) === dayOf(visit.startAt));
  return isTaken && proposed.startAt < proposed.endAt ? proposed : besideOthers(visit, others);
}

/** Where the page warns them of hours before or after, which they took as planned, they tell what lies between. */
function besideOthers(visit: EndedVisit, others: readonly OwnSegment[]) {
  // A visit from 9:00 to 12:00 beside hours of 8:00 to 9:30 and 11:30 to 13:00 becomes 9:30 to
  // 11:30. Hours in the middle, 10:00 to 11:00, would give a start of 11:00 and an end of 10:00,
  // so the visit is then told whole, as it is when other hours cover it entirely.
  const inTheWay = others.filter((hours) => overlap(hours, timesOf(visit)));
  const starts = inTheWay.map((hours) => Date.parse(hours.startAt)).filter((start) => start > visit.startAt);
  const ends = inTheWay.map((hours) => Date.parse(hours.endAt)).filter((end) => end < visit.endAt);
  const startAt = Math.max(visit.startAt, ...ends);
  const endAt = Math.min(visit.endAt, ...starts);
  return timesOf(startAt < endAt ? { ...visit, startAt, endAt } : visit);
}

/**
 * An empty list is no answer, as when the dice pick none of several options.
 */
const isGiven = (value: AnswerValue | null) => value !== null && (!Array.isArray(value) || value.length > 0);

/** No two pictures are alike. */
async function shoot({ gestures, files, work }: OnSite, isSignature = false): Promise<string> {
  // The new id is both the file's name and part of its content. The content is plain text even for
  // a signature, so the comparison with the cloud can decode it and tell pictures apart.
  const name = newId();
  const { uri, size } = await files.writeBase64(FIELD_MEDIA_FOLDER, name, btoa(`foto ${name}`));
  const media = isSignature
    ? ({ contentType: 'image/png', assetType: 'CHECKLIST_SIGNATURE' } as const)
    : ({ contentType: 'image/jpeg', assetType: 'CHECKLIST_PHOTO' } as const);
  return gestures.attachMedia({ workId: work.id, localUri: uri, size, ...media });
}

/**
 * Only a strict false means that nothing was done. A deed that returns nothing counts as done, so
 * each way out without a gesture has to say false.
 */
const DEEDS: Record<CompileStepId | 'askForTime' | 'move', Deed> = {
  askForTime({ dice, gestures, work }) {
    if (!canRequestExtension(work, houseNow()) || dice.falls(0.5)) return false;
    const { key: reason } = dice.oneOf(EXTENSION_REASONS);
    gestures.requestExtension({ workId: work.id, reason });
  },
  move({ dice, gestures, work }) {
    // What is left are the side steps that neither cancel nor reopen the work.
    const steps = workStatusPlan(work.status, true).secondary.filter(({ key }) => key !== 'cancel' && key !== 'reopen');
    if (steps.length === 0) return false;
    gestures.changeStatus({ workId: work.id, status: dice.oneOf(steps).to });
  },
  hours(at) {
    const { dice, diary, gestures, staffId, work } = at;
    const own = ownHoursOf(work, staffId).at(-1);
    const last = diary.ended(work.id).at(-1);
    // Corrects hours only where the last ended visit has been told and the last recorded hours
    // fall on the same day in Rome; a first telling is left to tellHours.
    if (!own || !last?.isTold || dayOf(Date.parse(own.startAt)) !== dayOf(last.startAt)) return false;
    // Of today only: for older hours nobody asks them again.
    if (dice.falls(0.1) && dayOf(last.startAt) === dayOf(houseNow().getTime())) {
      gestures.deleteSegment(own.id, work.id);
      // Without this the diary would take the deleted hours for told, and tellHours would pass the
      // visit over.
      last.isTold = false;
      return true;
    }
    // The start stays and the end moves to between 90 and 100 percent of the visit's length. Two
    // hours at 90 make 108 minutes, 12 short, which is within the half hour per visit that the
    // diary allows on the bill.
    const endAt = instant(Date.parse(own.startAt) + ((last.endAt - last.startAt) * dice.between(90, 100)) / 100);
    return confirm(at, { step: 'hours', startAt: own.startAt, endAt, segmentId: own.id });
  },
  notes: (at) => confirm(at, { step: 'notes', body: `Nota ${at.dice.between(1, 1e6)}`, inReport: at.dice.falls(0.5) }),
  services(at) {
    const lines = at.caps.lines ? at.work.lines.filter(isManualQuantityLine) : [];
    // Where a colleague's correction has got halfway the service stands there twice, and nobody corrects it twice.
    const last = Object.fromEntries(lines.map(({ productId, id }) => [productId, id]));
    // With lines a1 and a2 of one product and b1 of another, only a2 and b1 get a quantity, since
    // the later line overwrites the earlier under the same product.
    const quantities = Object.fromEntries(Object.values(last).map((id) => [id, String(at.dice.between(1, 9))]));
    return confirm(at, { step: 'services', quantities });
  },
  checklists(at) {
    const fields = workLevelGroups(at.work).flatMap(({ checklist }) => checklist.fields);
    // Questions answered before can be drawn too, so this also changes answers and not only adds
    // them.
    const answers = fields
      .filter(() => at.dice.falls(0.6))
      .map((field) => [field.fieldId, INVENTED[field.kind](at.dice, field)] as const)
      .filter(([, value]) => isGiven(value));
    return confirm(at, { step: 'checklists', answers: Object.fromEntries(answers) });
  },
  async photos(at) {
    const { dice, gestures, work } = at;
    const fields = workLevelGroups(work).flatMap(({ checklist }) => checklist.fields);
    const asked = fields.filter(({ kind }) => kind === 'PHOTO');
    if (asked.length === 0) return false;
    const { fieldId, answer } = dice.oneOf(asked);
    const before = Array.isArray(answer?.value) ? answer.value : [];
    // The answer is sent as a whole list, so the earlier pictures have to be in it or they would
    // be replaced.
    const value = [...before, mediaPlaceholder(await shoot(at))];
    gestures.answerChecklist({ workId: work.id, answers: [{ fieldId, value }] });
  },
  async assets(at) {
    const { db, dice, gestures, work } = at;
    const done = doneAssetIds(work);
    const left = work.expectedAssets.filter(({ assetId }) => !done.has(assetId));
    if (left.length === 0) return false;
    const findLocal = (code: string) => findAssetByCode(db, HOUSE, code);
    // Takes the way of a real scan, from code to verdict, and goes on only if the verdict is that
    // the asset is open.
    const verdict = judgeScan(dice.oneOf(left).code!, { expected: work.expectedAssets, done, findLocal });
    if (verdict.kind !== 'open') return false;
    const { assetId, workProductId } = verdict;
    gestures.recordScan({ workId: work.id, assetId, workProductId, kind: 'WORK', method: 'QR', fix: null });
    const fields = assetQuestions(work, assetId, workProductId).flatMap(({ checklist }) => checklist.fields);
    const answers = [];
    for (const field of fields) {
      // A photo question is answered about half the time; otherwise INVENTED gives null for it and
      // it is left out.
      const isShot = field.kind === 'PHOTO' && dice.falls(0.5);
      const value = isShot ? [mediaPlaceholder(await shoot(at))] : INVENTED[field.kind](dice, field);
      if (isGiven(value)) answers.push({ fieldId: field.fieldId, value });
    }
    gestures.answerAssetChecklist({ workId: work.id, assetId, workProductId, answers });
  },
  async signature(at) {
    // A work already signed is mostly left as it is; one without a signer gets past this without a
    // throw of the dice.
    if (at.work.customerSignerName && at.dice.falls(0.8)) return false;
    const mediaId = await shoot(at, true);
    at.gestures.setSignature({ workId: at.work.id, signerName: at.dice.oneOf(['Gino', 'Pia', 'Ada']), mediaId });
  },
  summary(at) {
    const { db, caps, diary, dice, work } = at;
    // Where hours count, the last visit must have ended and not be one that goes on another day.
    if (caps.hours && !diary.hasEndedAt(work.id)) return false;
    // The phone lets them press it only when nothing is missing that it knows of.
    if (notDoneReason(work, caps, readWorkCustomers(db, HOUSE)) !== null || dice.falls(0.5)) return false;
    close(at);
  },
};

/** Hours that the page doesn't ask for they take to be there. */
function close(at: OnSite): void {
  const { diary, gestures, staffId, work } = at;
  // Hours come before the status, because isAskedForHours is false for a work that is no longer
  // open.
  if (isAskedForHours(work, staffId, ROME, houseNow())) tellHours(at);
  // Even visits whose hours were not entered count as told from here on, which lets the diary hold
  // this work's bill against them.
  for (const visit of diary.ended(work.id)) visit.isTold = true;
  gestures.changeStatus({ workId: work.id, status: 'done' });
}

/** What a work may still need, each as often as it takes. */
const REST: readonly (readonly [CompileStepId, isWanted: (work: FieldWork) => boolean])[] = [
  ['assets', () => true],
  ['checklists', (work) => openQuestions(work).some(({ kind }) => kind !== 'PHOTO')],
  ['photos', (work) => openQuestions(work).some(({ kind }) => kind === 'PHOTO')],
  ['notes', ({ notes }) => notes.length === 0],
];
/**
 * Only required questions of the work itself; those of single assets are not among them. REST may
 * name this function above its definition because it is called only later.
 */
const openQuestions = (work: FieldWork) =>
  workLevelGroups(work).flatMap(({ checklist }) =>
    checklist.fields.filter(({ required, answer }) => required && !answer),
  );

/** Does all that there is to do on a work and closes it. Answers what the phone says is missing all the same. */
export async function finish(at: OnSite): Promise<string | null> {
  // Read anew at each call, so that every step and every check sees what the gestures before it
  // have written.
  const here = () => ({ ...at, work: readFieldWork(at.db, at.work.id)! });
  const missing = () => notDoneReason(here().work, at.caps, readWorkCustomers(at.db, HOUSE));
  const steps = allowedSteps(at.work, at.caps);
  // Looks at the work as it was handed in, and adds a service only if it had no lines at all.
  if (steps.includes('services') && at.caps.lines && at.work.lines.length === 0) {
    at.gestures.setServiceQuantity({
      workId: at.work.id,
      productId: 'uscita',
      quantity: '1',
      name: 'Diritto di uscita',
    });
  }
  if (at.work.segments.length === 0) tellHours(at);
  // One turn may not be enough: checklists skips each question with a chance of 0.4, and assets
  // handles one asset at a time. The limit of 30 ends the loop when something stays missing that
  // no step here can supply.
  for (let turn = 0; turn < 30 && missing() !== null; turn++) {
    for (const [step, isWanted] of REST) {
      // The condition is judged on a fresh copy, so a question answered by the step before isn't
      // taken up again.
      if (steps.includes(step) && isWanted(here().work)) await DEEDS[step](here());
    }
  }
  if (missing() === null) close(here());
  return missing();
}

/** Answers what it was. */
export async function doSomething(at: OnSite): Promise<string> {
  // The same snapshot serves for each try, since a deed that answers false has changed nothing.
  for (const step of at.dice.shuffled(['askForTime' as const, 'move' as const, ...allowedSteps(at.work, at.caps)])) {
    if ((await DEEDS[step](at)) !== false) return step;
  }
  return 'nothing';
}

/** Tells what they haven't told yet of a work where they have been. */
export function tellHours(at: OnSite): void {
  // Without the right to hours the visits stay untold, unless close marks them.
  if (!at.caps.hours) return;
  for (const visit of at.diary.ended(at.work.id).filter(({ isTold }) => !isTold)) {
    // Hours confirmed for the visit before must be visible here, for the look at what is already
    // there and for the proposal.
    const here = { ...at, work: readFieldWork(at.db, at.work.id)! };
    const own = ownHoursOf(here.work, at.staffId).at(-1);
    // What the office has told already the page shows, and there is nothing to add.
    const isThere = own && dayOf(Date.parse(own.startAt)) === dayOf(visit.startAt);
    // A null segmentId stands for new hours, where the correction in DEEDS passes the id of
    // existing ones. The visit is marked as told either way.
    if (!isThere) confirm(here, { step: 'hours', ...hoursToTell(here, visit), segmentId: null });
    visit.isTold = true;
  }
}

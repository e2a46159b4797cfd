import * as works from '../../../api/operations/works/field-works';
import { PosMyCustomersDocument } from '../../../api/operations/works/work-customers';
import { isOpenWork, type FieldWork } from '../../../domain/works/field-work';
import { plannedTime } from '../../../domain/works/route/route-stops';
import { onePerApp } from '../../../platform/app-memory';
import type { LocalDb } from '../../../store/local-db';
import { asLocationId, asUserId } from '../../../store/permissions/ids';
import { isHouseTimeSure } from '../../../store/server-clock';
import { saveMyStaffMemberId } from '../../../store/settings/operator';
import { tillInstant } from '../../../store/till-time';
import { workLaneOf } from '../../../sync/outbox/lanes';
import { staffMemberIdOf } from '../hours/staff-member-id';
import { releaseUploadedMedia } from '../media/release-uploaded-media';
import { sendLostPhotosAgain, withUnseenPhotos } from '../media/unseen-photos';
import { answerAskedAgain, closeAfterAll, mayCloseNow, sendAfterReturn, takeWorkCustomers } from '../send/after-all';
import { PERMISSION_MISSING_RULE, workRuleOf } from '../send/work-rule-of';
import { saveFieldAssets } from '../store/field-assets';
import {
  dropFieldWorksExcept,
  readLocationFieldWorks,
  readOverdueFieldWorks,
  saveFieldWorkSnapshots,
} from '../store/field-works';
import { readWorkBlock } from '../store/work-block';
import { lacksWorkCustomers } from '../store/work-customers';
import { askingAs, type Asking, type FieldPull } from './field-pull';
import { fieldWindowOf } from './field-scope';
import { pullBlock } from './pull-block';
import { noteWorksHere } from './works-here';

export const FIELD_DETAIL_BATCH = 5;

interface FieldPullResult {
  saved: number;
  heldBack: number;
  /** Null as long as the cloud was never asked. */
  blocked: boolean | null;
}

/** Reads the technician's works at the location. Fails, and drops nothing, when their list can't be read. */
export async function pullFieldWorks(pull: FieldPull): Promise<FieldPullResult> {
  const { db, locationId, now } = pull;
  const asking = askingAs(pull);
  const { attempt } = asking;
  await attempt('sync: scheda dipendente non letta, resta l’ultima', () => pullStaffMember(pull, asking));
  await attempt('sync: blocco a 72 ore non letto, resta l’ultimo', () => pullBlock(pull, asking));
  const block = readWorkBlock(db, locationId);
  const overdueIds = block?.overdueIds ?? [];

  const isSureOfToday = isHouseTimeSure();
  const list = () => listWindow(pull, asking);
  // Until this answer the phone may have taken another day for today.
  const window = isSureOfToday ? await list() : await list().then(list);
  const windowIds = window ?? [];
  const listed = new Set([...windowIds, ...overdueIds]);
  const unlisted = window ? pastWorks(db, locationId, now()) : readLocationFieldWorks(db, locationId);
  const ids = [...new Set([...listed, ...unlisted.map(({ id }) => id)])];

  const result: FieldPullResult = { saved: 0, heldBack: 0, blocked: block?.blocked ?? null };
  const gone = new Set<string>();
  for (let start = 0; start < ids.length; start += FIELD_DETAIL_BATCH) {
    // Compared with what was sent since, so it has to go on when somebody sets the phone's clock back.
    const askedAt = tillInstant(db);
    const batch = ids.slice(start, start + FIELD_DETAIL_BATCH);
    const answers = await Promise.all(batch.map((id) => readDetail(asking, locationId, id)));
    for (const [place, id] of batch.entries()) if (!listed.has(id) && isGone(pull, answers[place])) gone.add(id);

    const answered = answers.filter((work) => work != null);
    const mine = answered.filter((work) => isMine(pull, work));
    const completed = mine.filter((work) => mayCloseNow(db, work));
    let resumed = sum(mine, (work) => sendAfterReturn(db, work) + answerAskedAgain(db, work));
    const late = answered.filter((work) => isLate(work, now())).map(({ id }) => id);
    const shown = withUnseenPhotos(db, answered, askedAt);
    for (const inWindow of [true, false]) {
      const part = shown.filter(({ id }) => windowIds.includes(id) === inWindow);
      const options = { inWindow, overdueIds: [...overdueIds, ...late] };
      const { saved, heldBack } = saveFieldWorkSnapshots(db, locationId, part, askedAt, options);
      result.saved += saved;
      result.heldBack += heldBack.length;
    }
    // Before anybody sees the work without them.
    sendLostPhotosAgain({ db, locationId, now, onStored: pull.onResumed });
    // Compared with what is stored now, a "Fatto" that is refused once more doesn't go again for the same reason.
    resumed += sum(completed, ({ id }) => closeAfterAll(db, workLaneOf(id)));
    if (resumed > 0) pull.onResumed();
  }
  const kept = ids.filter((id) => !gone.has(id));
  if (isHouseTimeSure()) dropFieldWorksExcept(db, locationId, kept);
  noteWorksHere(db, locationId, pull.activeUserId());
  if (pull.assets) {
    await attempt('sync: beni della sede non letti (censimento offline)', () => pullAssets(pull, asking));
  }
  if (lacksWorkCustomers(db, locationId)) {
    await attempt('sync: clienti degli interventi non letti, restano gli ultimi', () => pullCustomers(pull, asking));
  }
  await releaseUploadedMedia(db, pull.files);
  return result;
}

const sum = (works: readonly FieldWork[], countOf: (work: FieldWork) => number): number =>
  works.reduce((total, work) => total + countOf(work), 0);

/** Null when the list isn't this person's to read: what is overdue reaches them all the same. */
async function listWindow({ locationId, now, timeZone }: FieldPull, { execute }: Asking): Promise<string[] | null> {
  const filter = fieldWindowOf(now(), timeZone);
  try {
    return (await execute(works.PosFieldWorksWindowDocument, { locationId, filter })).myWorks.map(({ id }) => id);
  } catch (error) {
    if (workRuleOf(error) === PERMISSION_MISSING_RULE) return null;
    throw error;
  }
}

/** Null for a work that the cloud doesn't show to this person; undefined when nobody knows. */
const readDetail = ({ execute, attempt }: Asking, locationId: string, id: string) =>
  attempt(
    'sync: dettaglio di un intervento non letto, resta la copia locale',
    async () => {
      try {
        return (await execute(works.PosFieldWorkDocument, { locationId, id })).work;
      } catch (error) {
        if (workRuleOf(error) !== null) return null;
        throw error;
      }
    },
    id,
  );

async function pullAssets({ db, locationId }: FieldPull, { execute }: Asking): Promise<void> {
  const { assets } = await execute(works.PosFieldAssetsDocument, { locationId });
  const toSave = assets.map(({ shortLinkCode, ...asset }) => ({ ...asset, linkCode: shortLinkCode }));
  saveFieldAssets(db, locationId, toSave);
}

async function pullCustomers({ db, locationId, onResumed }: FieldPull, { execute }: Asking): Promise<void> {
  try {
    const { myCustomers } = await execute(PosMyCustomersDocument, { locationId, search: null });
    if (takeWorkCustomers(db, locationId, myCustomers) > 0) onResumed();
  } catch (error) {
    // Not everybody may know whom they work for.
    if (workRuleOf(error) !== PERMISSION_MISSING_RULE) throw error;
  }
}

/** The users whose place on a location's staff was asked since the app started: whoever has one keeps it. */
const askedStaff = onePerApp(() => new Set<string>());

async function pullStaffMember(pull: FieldPull, { execute }: Asking): Promise<void> {
  const userId = pull.activeUserId();
  if (userId === null) return;
  const place = `${userId}@${pull.locationId}`;
  if (askedStaff().has(place) && myStaffMemberId(pull) != null) return;
  const answer = await execute(works.PosMyStaffMemberIdDocument, { locationId: pull.locationId });
  saveMyStaffMemberId(pull.db, asUserId(userId), asLocationId(pull.locationId), answer.myStaffMemberId);
  askedStaff().add(place);
}

const myStaffMemberId = ({ db, locationId, activeUserId }: FieldPull) =>
  staffMemberIdOf(db, locationId, activeUserId());

/** Whether a work that no list names any more is closed, or isn't this person's to close. */
function isGone(pull: FieldPull, work: FieldWork | null | undefined): boolean {
  if (!work) return work === null;
  return !isOpenWork(work) || !isMine(pull, work);
}

/** As long as nobody has asked the cloud who this person is, they may be anybody. */
function isMine(pull: FieldPull, { status, assignedStaffIds }: FieldWork): boolean {
  const staffMemberId = myStaffMemberId(pull);
  const isAssigned = staffMemberId === undefined || assignedStaffIds.some((id) => id === staffMemberId);
  return isAssigned && status !== 'canceled';
}

/**
 * The window moves on from a work long before its deadline: it stays until it is closed. Only the cloud can tell, since
 * the copy here may show a "Fatto" that was refused.
 */
const pastWorks = (db: LocalDb, locationId: string, now: Date): FieldWork[] => [
  ...readOverdueFieldWorks(db, locationId),
  ...readLocationFieldWorks(db, locationId).filter((work) => isPast(work, now)),
];

const isLate = (work: FieldWork, now: Date): boolean => isOpenWork(work) && isPast(work, now);

function isPast({ plannedStartAt, plannedEndAt }: FieldWork, now: Date): boolean {
  const end = plannedTime(plannedEndAt ?? plannedStartAt);
  return end !== null && end < now.getTime();
}

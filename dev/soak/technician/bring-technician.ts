/*
 * Builds the function that brings one person with a phone into an evening and returns them as a
 * device the house can drive. Working, visiting, attending and planning are separate loops that
 * each schedule their own next turn on the house clock, around one diary, notebook and office.
 * Protecting the device clears isWorking, which ends all of them but attending; closing it sets
 * isOver, which ends that too. The diary outlives the evening, while phone, office and notebook
 * are made anew at each join.
 */
import { createFaults } from '../../cloud/faults';
import type { Joins } from '../roaming';
import { isOpenWork } from '../../../src/domain/works/field-work';
import { HOUSE } from '../people/menu';
import { withDevice } from '../people/with-device';
import { HOUR, HOUSE_CLOCK, MINUTE, SECOND } from '../clockwork/timeline';
import { differences, hasPlace, vanished } from './differences';
import { createDiary } from './diary';
import { createNotebook } from './notebook';
import { createOffice } from './office';
import { createPhone, type PhoneApp } from './phone';
import { createPhoneFiles } from './phone-files';
import { createTechnician } from './technician';

/** Somebody drives from customer to customer with their phone, while the office plans and plans anew. */
export function joinOnTheRoad(userId: string, colleagues: readonly string[] = [], diary = createDiary()): Joins {
  // Kept outside the returned function like the diary, so only the first join clears old hours and
  // later evenings build on those recorded since.
  let isNew = true;
  return async (house) => {
    const { timeline, journal, cloud, dice } = house;
    const name = userId;
    const staffId = cloud.state.staffMembers.where('userId', userId)[0]!.id;
    // What the house tells of the days before would be in the way of what they work from now on.
    const before = isNew ? cloud.state.workSegments.where('staffMemberId', staffId) : [];
    for (const { id } of before) cloud.state.workSegments.delete(id);
    isNew = false;
    const { permissions } = cloud.state.grants.get(`${userId}-${HOUSE}`)!;
    const faults = createFaults();
    const { files, look } = createPhoneFiles(house, { name, dice: dice.another(), faults });
    const phone = createPhone(house, dice.another(), { name, userId, files });
    const office = createOffice(cloud, dice.another(), staffId, diary, colleagues);
    const notebook = createNotebook(look);
    const note = (...facts: unknown[]) => journal.note(name, ...facts);
    const technician = createTechnician(dice.another(), { staffId, diary, permissions, files, notebook, office, note });
    // The check runs before every deed, so without this set one loss would be complained of again
    // and again.
    const missed = new Set<string>();
    /** On other days they tell all their hours in the evening. */
    const tellsAtOnce = dice.falls(0.5);
    let isWorking = true;
    let isOver = false;

    /** Lets them do something with their phone, in the phone's own time. */
    const withPhone = (deed: (app: PhoneApp) => unknown): void =>
      withDevice(timeline, phone, (app) => {
        // What has no place on the phone yet is not marked as missed, so a later deed looks at it
        // again.
        for (const what of vanished(cloud, app.db, notebook).filter((one) => hasPlace(app.db, one))) {
          if (!missed.has(what)) journal.complain(name, `vanished from the phone: ${what}`);
          missed.add(what);
        }
        return deed(app);
      });

    function goOnWorking(): void {
      if (!isWorking) return;
      withPhone(technician.act);
      timeline.after(dice.upTo(10 * MINUTE), HOUSE_CLOCK, goOnWorking);
    }

    function leave(): void {
      const visit = diary.here();
      // A visit lasts an hour at least: with a look every quarter of an hour, one begun at 9:00 is
      // left at 10:00.
      if (!visit || timeline.now() < visit.startAt + HOUR) return;
      visit.endAt = timeline.now();
      note('leaves', visit.workId);
      const tell = () => withPhone((app) => technician.tell(app, visit.workId));
      if (tellsAtOnce) timeline.after(3 * MINUTE, HOUSE_CLOCK, tell);
    }

    function goOnVisiting(): void {
      if (!isWorking) return;
      // Leaving first frees them to arrive elsewhere on the same turn, and keeps the diary to one
      // open visit at a time.
      leave();
      const next = diary.here() ? null : office.nextVisit();
      if (next) {
        note('arrives', next.id);
        diary.arrive(next.id, timeline.now(), dice.falls(0.3));
      }
      timeline.after(15 * MINUTE, HOUSE_CLOCK, goOnVisiting);
    }

    function goOnAttending(): void {
      if (isOver) return;
      withPhone(technician.attend);
      // Attending goes on after work, and far more often, until the phone is closed.
      timeline.after(isWorking ? 10 * MINUTE : 15 * SECOND, HOUSE_CLOCK, goOnAttending);
    }

    /** Not before their phone is up again, if it has just died. */
    function goHome(): void {
      if (phone.app()) withPhone(technician.finishAll);
      else if (!isOver) timeline.after(MINUTE, HOUSE_CLOCK, goHome);
    }

    function goOnPlanning(): void {
      timeline.after(dice.between(10, 90) * MINUTE, HOUSE_CLOCK, () => {
        if (!isWorking) return;
        office.answerRequests();
        const linesOf = (id: string) => cloud.state.workLines.where('workId', id).map((line) => line.id);
        // Taken of all works beforehand, because which one the office changes and which lines it
        // drops shows only afterwards.
        const before = new Map([...cloud.state.works].map(({ id }) => [id, linesOf(id)]));
        const changed = office.changeSomething();
        if (changed) {
          const left = linesOf(changed.id);
          // Lines the office removed are struck from the notebook, or their absence would count as
          // a loss from the phone.
          for (const id of before.get(changed.id)!)
            if (!left.includes(id)) notebook.strike(changed.id, JSON.stringify(id));
          note('the office changes', changed.id, changed.status, cloud.state.works.get(changed.id)!.status);
          notebook.strike(changed.id, '"status"');
        }
        goOnPlanning();
      });
    }

    // The day must be planned first, since goOnVisiting asks for a visit at once.
    office.planDay();
    if (permissions.includes('workSelf.hours')) goOnVisiting();
    goOnWorking();
    goOnAttending();
    goOnPlanning();

    return {
      name,
      userId,
      faults,
      isOnTheRoad: true,
      disk: phone.disk,
      setClock: phone.setClock,
      isOnline: () => phone.app()!.engine.status().online,
      protect() {
        isWorking = false;
        phone.protect();
        leave();
        // A visit begun less than an hour ago was not ended by leave() and is dropped: whoever
        // arrived 20 minutes before has no visit in the diary.
        if (diary.here()) diary.turnBack();
        timeline.after(3 * MINUTE, HOUSE_CLOCK, goHome);
      },
      disagreements: () => [
        ...differences(cloud, phone.app()!.db, notebook),
        ...diary.wrongOnBill(cloud, staffId),
        ...technician.leftOpen((id) => !isOpenWork(cloud.state.works.get(id)!)),
      ],
      close() {
        isOver = true;
        phone.close();
      },
    };
  };
}

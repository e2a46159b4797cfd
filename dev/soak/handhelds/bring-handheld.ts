import { DiskError } from '../../../src/store/db/disk-error';
import { loadAtRestKey } from '../../../src/platform/at-rest/at-rest';
import { memoryKeyStore } from '../../../src/platform/key-store/index.node';
import { createFaults } from '../../cloud/faults';
import { carryNews } from '../lines/news';
import { HOUSE } from '../people/menu';
import { withDevice } from '../people/with-device';
import type { Joins, OpenHouse } from '../roaming';
import { HOUSE_CLOCK, MINUTE, SECOND } from '../clockwork/timeline';
import { differentBills, isSettled, lostDeeds } from './agreement';
import { createCashier } from './cashier';
import { createHandheld } from './handheld';
import { lanOf } from './house-lan';
import { wrongDishes } from './kitchen';
import { motherOf } from './mother';
import { createWaiter } from './waiter';

const TABLES = 4;

/** Tables of their own, where none of the others seats guests. */
function tablesFor({ cloud }: OpenHouse, name: string): string[] {
  const { tables } = cloud.state;
  const [one] = tables.where('locationId', HOUSE);
  return Array.from({ length: TABLES }, (_, n) => {
    const id = `${name}-${n + 1}`;
    if (!tables.get(id)) tables.put({ ...one!, id, name: id });
    return id;
  });
}

/** A waiter who takes orders with a handheld of the till in the hall. */
export const joinWithHandheld =
  (name: string, userId: string): Joins =>
  async (house) => {
    const { timeline, journal, cloud, kitchen, tills, dice } = house;
    await loadAtRestKey(memoryKeyStore());
    const { radio, stop } = lanOf(house);
    const device = radio.addDevice();
    const itsOwn = createFaults();
    // It reaches the cloud over the house's line, as the mother till does.
    const faults = { ...itsOwn, of: (query: string) => itsOwn.of(query) ?? motherOf(house).faults.of(query) };
    const handheld = createHandheld(house, dice.another(), { name, userId, device });
    const tables = tablesFor(house, name);
    const ordered: string[] = [];
    let isServing = true;
    let isOver = false;

    /** Everybody has read what everybody did to the order. */
    function isAgreed(orderId: string): boolean {
      const [here, there] = [handheld.app(), motherOf(house).app()];
      if (here === null || there === null) return false;
      try {
        return isSettled(cloud, here.db, there.db, orderId);
      } catch (error) {
        // On a disk that can't be read nobody sees whether it is.
        if (error instanceof DiskError) return false;
        throw error;
      }
    }

    const cashier = createCashier({ dice: dice.another(), isAgreed: house.worksAlone ? isAgreed : null });
    const waiter = createWaiter(dice.another(), {
      tables,
      manager: 'marta',
      worksAlone: house.worksAlone,
      isAgreed,
      nextDishName() {
        // Short enough for one line on the kitchen's paper.
        ordered.push(`${userId}-${(timeline.now() / SECOND).toString(36)}`);
        return ordered.at(-1)!;
      },
      askForBill: cashier.send,
      note: (...facts) => journal.note(name, ...facts),
      complain: (problem) => journal.complain(name, problem),
    });

    function goOnServing(): void {
      if (!isServing) return;
      withDevice(timeline, handheld, waiter.act);
      timeline.after(dice.upTo(120) * SECOND, HOUSE_CLOCK, goOnServing);
    }

    function goOnAttending(): void {
      if (isOver) return;
      withDevice(timeline, handheld, waiter.attend);
      timeline.after(isServing ? 10 * MINUTE : MINUTE, HOUSE_CLOCK, goOnAttending);
    }

    /** The kitchen has thick walls. */
    function goOnWalking(): void {
      device.setReach(!isServing || dice.falls(0.7));
      if (isServing) timeline.after(dice.upTo(15 * 60) * SECOND, HOUSE_CLOCK, goOnWalking);
    }

    function goOnCashing(): void {
      if (isOver) return;
      withDevice(timeline, motherOf(house), cashier.attend);
      timeline.after(dice.between(20, 60) * SECOND, HOUSE_CLOCK, goOnCashing);
    }

    goOnServing();
    goOnAttending();
    goOnWalking();
    goOnCashing();
    const stopNews = carryNews(timeline, cloud, { userId, faults, app: handheld.app }, dice.another());

    return {
      name,
      userId,
      faults,
      disk: handheld.disk,
      setClock: handheld.setClock,
      isOnline: () => handheld.app()?.engine.status().online ?? true,
      protect() {
        isServing = false;
        device.setReach(true);
        handheld.protect();
      },
      disagreements() {
        const { db } = handheld.app()!;
        const files = tills.flatMap((till) => till.file() ?? []);
        const mother = motherOf(house).app()!.db;
        const isGivenUp = (id: string) => ['canceled', 'discarded'].includes(cloud.state.orders.get(id)!.status);
        const dishes = [...cloud.state.orderLines]
          .filter(({ name: dish }) => ordered.includes(dish))
          .map((line) => ({ ...line, isOff: line.status === 'deleted' || isGivenUp(line.orderId) }));
        return [
          ...differentBills(db, mother),
          ...lostDeeds(cloud, db, files),
          ...wrongDishes([db, ...files], dishes, kitchen),
        ];
      },
      close() {
        isOver = true;
        stopNews();
        stop();
        handheld.switchOff();
      },
    };
  };

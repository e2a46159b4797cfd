import { simulateDay, type SimulatedService } from '../day';
import { createCashier } from './cashier';
import { GIFT_CARD } from './pay';
import { openNotebook } from './notebook';

/** An evening on which nobody dies, and every guest knows what they had and what they paid. */
export const simulateGuests = (seed: number, hours = 1): Promise<SimulatedService> =>
  simulateDay(seed, {
    hours,
    staff(cloud) {
      const { giftCards } = cloud.state;
      giftCards.put({ ...giftCards.get(GIFT_CARD)!, balanceCents: 50_000 });
      const notebook = openNotebook(cloud);
      return { hire: (...given) => createCashier(notebook, ...given), disagreements: notebook.disagreements };
    },
  });

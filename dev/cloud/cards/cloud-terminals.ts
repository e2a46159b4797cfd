import type { GuestDesk } from '../../devices/card-terminal/guest-page';
import type { Cloud } from '../cloud';
import { statusOf } from './module';
import type { CloudCardPlan } from './records';

/** What becomes of the next charge at a cloud terminal that has no plan yet. */
export function planCloudCard({ state }: Cloud, deviceId: string, plan: CloudCardPlan): void {
  const next = state.cardCloudPlans.get(deviceId)?.next ?? [];
  state.cardCloudPlans.put({ id: deviceId, next: [...next, plan] });
}

/** The cloud's card terminals, for whoever plays the guests. */
export const cloudCardDesks = ({ state, clock }: Cloud): GuestDesk[] =>
  Array.from(state.terminals).flatMap(({ cardCloudDevice }) => {
    if (!cardCloudDevice?.enabled) return [];
    const { id, name } = cardCloudDevice;
    const asking = () => state.cardCloudRequests.where('deviceId', id).find(({ end }) => end === null);
    return {
      name,
      waiting() {
        const request = asking();
        return request ? { amountCents: request.amountCents, text: '' } : null;
      },
      act(ends) {
        const request = asking();
        if (request) state.cardCloudRequests.put({ ...request, end: { ends, at: clock.now() } });
      },
    };
  });

export interface CardOutcomeNews {
  locationId: string;
  terminalId: string;
  clientRequestId: string;
}

const LOOK_EVERY_MS = 200;

/** Tells of every charge whose end the cloud has come to know. Answers how to stop. */
export function watchCardOutcomes({ state, clock }: Cloud, tell: (news: CardOutcomeNews) => void): () => void {
  const told = new Set<string>();
  const look = setInterval(() => {
    for (const request of state.cardCloudRequests) {
      const { id: clientRequestId, locationId, terminalId } = request;
      if (told.has(clientRequestId) || statusOf(request, clock.now()) === 'pending') continue;
      told.add(clientRequestId);
      tell({ locationId, terminalId, clientRequestId });
    }
  }, LOOK_EVERY_MS);
  return () => clearInterval(look);
}

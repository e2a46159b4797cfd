import type { HubDeps } from '../../../src/links/hub/hub-deps';
import { onOrderTicket, onPayment } from '../../../src/links/hub/service/take-print-jobs';
import type { Cloud } from '../../cloud/cloud';
import { createPrintJobDelivery } from '../../cloud/mqtt/print-job-delivery';
import type { Dice } from '../clockwork/dice';
import { HOUSE_CLOCK, SECOND, type Actor, type Timeline } from '../clockwork/timeline';

interface PrintingTill {
  terminalId: string;
  /** Null while nobody hears it. */
  app(): (Actor & { hub: HubDeps }) | null;
}

interface Place {
  timeline: Timeline;
  cloud: Cloud;
  tills: readonly PrintingTill[];
  dice: Dice;
  /** Nothing comes through now. */
  isDown(): boolean;
  until: number;
}

/** Brings the cloud's print jobs to the tills, again and again until a till says that it has them. Some get lost. */
export function createPrintJobLine({ timeline, cloud, tills, dice, isDown, until }: Place) {
  const appOf = (topic: string) => tills.find(({ terminalId }) => topic.includes(`/${terminalId}/`))?.app() ?? null;
  const delivery = createPrintJobDelivery(cloud.state, {
    isHeard: (topic) => !isDown() && appOf(topic) !== null,
    publish(topic, message) {
      const app = appOf(topic)!;
      const take = topic.endsWith('/payments') ? onPayment : onOrderTicket;
      if (dice.falls(0.1)) return;
      timeline.after(dice.between(5, 400), app, () => void take(app.hub, message));
    },
  });
  function goOn(): void {
    delivery.nextRound();
    if (timeline.now() < until) timeline.after(10 * SECOND, HOUSE_CLOCK, goOn);
  }
  goOn();

  /** A till has taken a job on. */
  return function hear(topic: string): void {
    const [, jobs, id] = /^(.+)\/ack\/(.+)$/.exec(topic) ?? [];
    if (id && !isDown() && !dice.falls(0.1))
      timeline.after(dice.between(5, 400), HOUSE_CLOCK, () => delivery.acknowledged(jobs!, id));
  };
}

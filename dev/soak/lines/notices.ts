import type { Cloud } from '../../cloud/cloud';
import { MENU } from '../../cloud/mqtt/broker';
import type { Dice } from '../clockwork/dice';
import { SECOND, type Timeline } from '../clockwork/timeline';
import type { Till } from '../till';

interface Place {
  timeline: Timeline;
  cloud: Cloud;
  tills: readonly Till[];
  dice: Dice;
  /** Nothing comes through now. */
  isDown(): boolean;
}

/** Tells the tills when the office has changed the menu. Some don't hear of it. Answers how to stop. */
export function carryNotices({ timeline, cloud, tills, dice, isDown }: Place): () => void {
  function tell(): void {
    for (const till of tills) {
      const app = till.app();
      if (!app || isDown() || dice.falls(0.1)) continue;
      timeline.after(dice.upTo(5 * SECOND), app, app.hub.onCatalogChanged);
    }
  }
  const stops = MENU.map((kind) => cloud.state[kind].watch(tell));
  return () => stops.forEach((stop) => stop());
}

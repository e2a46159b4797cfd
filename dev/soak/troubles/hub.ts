import { executeGraphql } from '../../../src/api/execute-graphql';
import { GraphqlRequestError } from '../../../src/api/graphql-executor';
import { PosTransferLocationHubDocument } from '../../../src/api/operations/orders/claims';
import type { Cloud } from '../../cloud/cloud';
import { unlessItDies } from '../clockwork/mortal-db';
import { HOUSE_CLOCK, MINUTE, SECOND } from '../clockwork/timeline';
import type { Opening } from '../lines/weather';
import { HOUSE } from '../people/menu';
import type { RunningApp, Till } from '../till';

interface Place {
  cloud: Cloud;
  tills: readonly Till[];
}

/** The house opens on a Friday. */
const MOVING_DAYS = [2, 5];

/** Twice a week somebody has another till print for the whole house. The one before may hear of it late. */
export function moveHub({ timeline, dice, closing }: Opening, { cloud, tills }: Place): void {
  if (!MOVING_DAYS.includes(new Date(timeline.now()).getDay())) return;
  timeline.after(dice.between(0, closing - timeline.now()), HOUSE_CLOCK, () => {
    const { fiscalHubTerminalId: from } = cloud.state.locationHubs.get(HOUSE)!;
    const before = tills.find(({ terminalId }) => terminalId === from)!;
    const next = dice.oneOf(tills.filter((till) => till !== before));
    const isHub = () => cloud.state.locationHubs.get(HOUSE)!.fiscalHubTerminalId === next.terminalId;

    function letRead(till: Till, app: RunningApp | null): void {
      if (app) timeline.after(0, app, () => unlessItDies(app.hub.onCatalogChanged));
      else timeline.after(MINUTE, HOUSE_CLOCK, () => letRead(till, till.app()));
    }

    async function take(): Promise<void> {
      const roles = ['fiscal', 'orderTicket'] as const;
      const input = { locationId: HOUSE, fromTerminalId: before.terminalId, toTerminalId: next.terminalId, roles };
      await executeGraphql(PosTransferLocationHubDocument, { input } as never).catch((error: unknown) => {
        if (!(error instanceof GraphqlRequestError || error instanceof TypeError)) throw error;
      });
    }

    /** Whoever reads that it didn't work tries again. */
    function goOn(): void {
      if (isHub()) {
        letRead(next, next.app());
        timeline.after(dice.upTo(20 * MINUTE), HOUSE_CLOCK, () => letRead(before, before.app()));
        return;
      }
      const app = next.app();
      if (app) timeline.after(0, app, () => void take());
      timeline.after(30 * SECOND, HOUSE_CLOCK, goOn);
    }
    goOn();
  });
}

import type { GraphqlExecutor } from '../../../src/api/graphql-executor';
import { GraphqlRequestError } from '../../../src/api/graphql-executor';
import { PosTransferLocationHubDocument } from '../../../src/api/operations/orders/claims';
import type { Cloud } from '../../cloud/cloud';
import type { KitchenPaper } from '../books/kitchen-paper';
import { HOUSE_CLOCK, MINUTE, SECOND, type Actor } from '../clockwork/timeline';
import type { Opening } from '../lines/weather';
import { HOUSE } from '../people/menu';

interface HubApp extends Actor {
  hub: { onCatalogChanged(): void };
  executor: GraphqlExecutor;
}

interface HubTill {
  terminalId: string;
  /** Null while it is off. */
  app(): HubApp | null;
}

interface Place {
  cloud: Cloud;
  tills: readonly HubTill[];
  kitchen?: Pick<KitchenPaper, 'leaveToNextHub'>;
}

/** The house opens on a Friday. */
const MOVING_DAYS = [2, 5];

export const isMovingDay = (now: number) => MOVING_DAYS.includes(new Date(now).getDay());

export const hubOf = <Till extends HubTill>({ cloud, tills }: { cloud: Cloud; tills: readonly Till[] }): Till =>
  tills.find(({ terminalId }) => terminalId === cloud.state.locationHubs.get(HOUSE)!.fiscalHubTerminalId)!;

/** Those whose sheet no till has told the cloud about. */
const dishesUntaken = ({ state }: Cloud): string[] =>
  state.printJobs
    .where('locationId', HOUSE)
    .flatMap(({ message }) => (message as { items?: { name: string }[] }).items ?? [])
    .map(({ name }) => name);

/** Twice a week somebody has another till print for the whole house. */
export function moveHub(opening: Opening, place: Place): void {
  const { timeline, dice, closing } = opening;
  if (!isMovingDay(timeline.now())) return;
  timeline.after(dice.between(0, closing - timeline.now()), HOUSE_CLOCK, () => passHubOn(opening, place));
}

/** The till that was the hub may hear of it late. */
export function passHubOn(
  { timeline, dice }: Pick<Opening, 'timeline' | 'dice'>,
  { cloud, tills, kitchen }: Place,
): void {
  const before = hubOf({ cloud, tills });
  const next = dice.oneOf(tills.filter((till) => till !== before));

  function letRead(till: HubTill, app: HubApp | null): void {
    if (app) timeline.after(0, app, app.hub.onCatalogChanged);
    else timeline.after(MINUTE, HOUSE_CLOCK, () => letRead(till, till.app()));
  }

  async function take({ executor }: HubApp): Promise<void> {
    const roles = ['fiscal', 'orderTicket'] as const;
    kitchen?.leaveToNextHub(dishesUntaken(cloud));
    const input = { locationId: HOUSE, fromTerminalId: before.terminalId, toTerminalId: next.terminalId, roles };
    await executor.execute(PosTransferLocationHubDocument, { input } as never).catch((error: unknown) => {
      if (!(error instanceof GraphqlRequestError || error instanceof TypeError)) throw error;
    });
  }

  /** Whoever reads that it didn't work tries again. */
  function goOn(): void {
    if (hubOf({ cloud, tills }) === next) {
      letRead(next, next.app());
      timeline.after(dice.upTo(20 * MINUTE), HOUSE_CLOCK, () => letRead(before, before.app()));
      return;
    }
    const app = next.app();
    if (app) timeline.after(0, app, () => void take(app));
    timeline.after(30 * SECOND, HOUSE_CLOCK, goOn);
  }
  goOn();
}

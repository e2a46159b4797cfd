import { type GraphqlExecutor, GraphqlRequestError } from '../../../src/api/graphql-executor';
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

export const hubIdIn = ({ state }: Cloud) => state.locationHubs.get(HOUSE)!.fiscalHubTerminalId!;

/** Of two tablets of one till, the one that is the till stands first. */
const tabletOf = <Till extends HubTill>(tills: readonly Till[], id: string): Till =>
  tills.find(({ terminalId }) => terminalId === id)!;

export const hubOf = <Till extends HubTill>({ cloud, tills }: { cloud: Cloud; tills: readonly Till[] }): Till =>
  tabletOf(tills, hubIdIn(cloud));

/** Those whose sheet no till has told the cloud about. */
export const dishesUntaken = ({ state }: Cloud): string[] =>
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
  const before = hubIdIn(cloud);
  const places = [...new Set(tills.map(({ terminalId }) => terminalId))];
  const next = dice.oneOf(places.filter((id) => id !== before));
  const appOf = (id: string) => tabletOf(tills, id).app();

  function letRead(id: string): void {
    const app = appOf(id);
    if (app) timeline.after(0, app, app.hub.onCatalogChanged);
    else timeline.after(MINUTE, HOUSE_CLOCK, () => letRead(id));
  }

  async function take({ executor }: HubApp): Promise<void> {
    const roles = ['fiscal', 'orderTicket'] as const;
    kitchen?.leaveToNextHub(dishesUntaken(cloud));
    const input = { locationId: HOUSE, fromTerminalId: before, toTerminalId: next, roles };
    await executor.execute(PosTransferLocationHubDocument, { input } as never).catch((error: unknown) => {
      if (!(error instanceof GraphqlRequestError || error instanceof TypeError)) throw error;
    });
  }

  /** Whoever reads that it didn't work tries again. */
  function goOn(): void {
    if (hubIdIn(cloud) === next) {
      letRead(next);
      timeline.after(dice.upTo(20 * MINUTE), HOUSE_CLOCK, () => letRead(before));
      return;
    }
    const app = appOf(next);
    if (app) timeline.after(0, app, () => void take(app));
    timeline.after(30 * SECOND, HOUSE_CLOCK, goOn);
  }
  goOn();
}

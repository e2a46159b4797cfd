import { graphqlExecutor } from '../../../src/api/execute-graphql';
import { lanEndsOf } from '../../../src/links/lan/lan-ends';
import { createLanMount } from '../../../src/links/lan/lan-mount';
import { motherDiscoveryOver } from '../../../src/links/lan/mother-discovery';
import { connectLanOver, listenLanOver } from '../../../src/links/lan/wire/lan-socket';
import { setLinkState } from '../../../src/sync/link-state';
import { noteOrdersTouched, subscribeOrdersTouched } from '../../../src/sync/outbox/orders-touched';
import { TILLS } from '../house';
import { HOUSE } from '../people/menu';
import type { OpenHouse } from '../roaming';
import type { RunningApp } from '../till';
import { HOUSE_CLOCK, SECOND } from '../clockwork/timeline';
import type { RadioDevice } from './radio';

const [{ name: MOTHER, terminalId }] = TILLS;
/** The till that all handhelds work for. */
export const MOTHER_SESSION = { locationId: HOUSE, terminalId, menuId: 'menu' };

export const motherOf = ({ tills }: Pick<OpenHouse, 'tills'>) => tills.find(({ name }) => name === MOTHER)!;

/** What an app has of its device when it works over the house's network. */
export const lanDeviceOf = ({ openTcp, listenTcp, discovery }: RadioDevice) => ({
  network: {
    connect: connectLanOver(openTcp),
    listen: listenLanOver(listenTcp),
    discovery: motherDiscoveryOver(discovery),
  },
  setLinkState,
  noteOrdersTouched,
  subscribeOrdersTouched,
  standstill: () => null,
  hearStandstill() {},
});

/** Serves the handhelds on the mother till whenever her app is alive. Answers what ends it. */
export function keepServing({ timeline, tills }: OpenHouse, device: RadioDevice): () => void {
  const mother = motherOf({ tills });
  let serving: RunningApp | null = null;
  let isOver = false;

  function serve({ db, engine }: RunningApp): void {
    createLanMount(lanEndsOf({ db, engine, executor: graphqlExecutor, ...lanDeviceOf(device) })).update(MOTHER_SESSION);
  }

  function look(): void {
    if (isOver) return;
    const app = mother.app();
    if (app !== null && app !== serving) {
      serving = app;
      timeline.after(0, app, () => serve(app));
    }
    timeline.after(SECOND, HOUSE_CLOCK, look);
  }
  look();

  return () => void (isOver = true);
}

import { graphqlExecutor } from '../../../src/api/execute-graphql';
import { lanEndsOf } from '../../../src/links/lan/lan-ends';
import { createLanMount } from '../../../src/links/lan/lan-mount';
import { motherDiscoveryOver } from '../../../src/links/lan/mother-discovery';
import { connectLanOver, listenLanOver } from '../../../src/links/lan/wire/lan-socket';
import { StoredRead } from '../../../src/store/db/stored-read';
import { readTerminalClaimLost } from '../../../src/store/settings/session-choice';
import { setLinkState } from '../../../src/sync/link-state';
import { noteOrdersTouched, subscribeOrdersTouched } from '../../../src/sync/outbox/orders-touched';
import { TILLS } from '../house';
import { HOUSE } from '../people/menu';
import type { OpenHouse } from '../roaming';
import type { RunningApp, Till } from '../till';
import { HOUSE_CLOCK, SECOND } from '../clockwork/timeline';
import type { Radio, RadioDevice } from './radio';

const [{ terminalId }] = TILLS;
/** The till that all handhelds work for. */
export const MOTHER_SESSION = { locationId: HOUSE, terminalId, menuId: 'menu' };

const isMother = (till: Till) => till.terminalId === terminalId;

/** Of two tablets, the one that is the till stands first. */
export const motherOf = ({ tills }: Pick<OpenHouse, 'tills'>) => tills.find(isMother)!;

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

/** Serves the handhelds on each tablet that takes itself for the mother till, whenever its app is alive. Answers what ends it. */
export function keepServing({ timeline, tills }: OpenHouse, radio: Radio): () => void {
  const serving = new WeakSet<RunningApp>();
  let isOver = false;

  function serve(app: RunningApp, device: RadioDevice): void {
    const { db, engine } = app;
    const mount = createLanMount(lanEndsOf({ db, engine, executor: graphqlExecutor, ...lanDeviceOf(device) }));
    const claim = new StoredRead(db);
    const update = () => mount.update(claim.read(readTerminalClaimLost) ? null : MOTHER_SESSION);
    update();
    serving.add(app);
    claim.follow(update);
  }

  function keepServingOn(tablet: Till, device: RadioDevice): void {
    if (isOver) return;
    const app = tablet.app();
    if (app !== null && !serving.has(app)) timeline.after(0, app, () => serve(app, device));
    timeline.after(SECOND, HOUSE_CLOCK, () => keepServingOn(tablet, device));
  }
  for (const tablet of tills.filter(isMother)) keepServingOn(tablet, radio.addDevice());

  return () => void (isOver = true);
}

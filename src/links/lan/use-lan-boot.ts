import { useEffect, useRef } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { lanDiscovery } from '../../platform/discovery/index';
import { pause } from '../../platform/pause';
import { listenTcp, openTcp } from '../../platform/tcp/index';
import { houseNow } from '../../store/server-clock';
import type { TillSession } from '../../store/session/till-session';
import { readTerminalClaimLost } from '../../store/settings/session-choice';
import { setLinkState } from '../../sync/link-state';
import { noteOrdersTouched, subscribeOrdersTouched } from '../../sync/outbox/orders-touched';
import { useTill } from '../../ui/navigation/till';
import { useStored } from '../../ui/use-stored';
import { presenceHeardOf } from '../hub-presence';
import { hubService } from '../hub/hub';
import { standstillForHandhelds } from '../hub/status/standstill';
import { hubElection } from '../iot/iot';
import { lanEndsOf, type LanTill } from './lan-ends';
import { createLanMount, type LanMount } from './lan-mount';
import { motherDiscoveryOver } from './mother-discovery';
import { connectLanOver, listenLanOver } from './wire/lan-socket';

const discovery = motherDiscoveryOver(lanDiscovery);
const network = { connect: connectLanOver(openTcp), listen: listenLanOver(listenTcp), discovery };
const { presence } = hubElection;
const device: Omit<LanTill, 'db' | 'engine' | 'executor'> = {
  network,
  setLinkState,
  noteOrdersTouched,
  subscribeOrdersTouched,
  standstill: () => standstillForHandhelds(hubService.getHubDeps(), presence.get(), houseNow().getTime()),
  hearStandstill: (told) => presence.set(told && presenceHeardOf(told, houseNow().getTime())),
};

/** Looks a till up on the local network; null when it isn't found within the limit. */
export const { resolveMother } = discovery;

interface Booted {
  mount: LanMount;
  session: TillSession | null;
}

let booted: Booted | null = null;

/** On a till the server for its handhelds, on a handheld the link to its mother till. */
export function useLanBoot(session: TillSession | null): void {
  const { db, engine } = useTill();
  const boot = useRef<Booted | null>(null);
  // Its handhelds look for the device that has the till now.
  const isTakenOver = useStored(readTerminalClaimLost);
  const served = isTakenOver && !session?.handheld ? null : session;
  useEffect(() => {
    const mine: Booted = {
      mount: createLanMount(lanEndsOf({ db, engine, executor: graphqlExecutor, ...device })),
      session: null,
    };
    boot.current = mine;
    booted = mine;
    return () => {
      boot.current = null;
      if (booted === mine) booted = null;
      void mine.mount.stop();
    };
  }, [db, engine]);
  useEffect(() => {
    if (!boot.current) return;
    boot.current.session = served;
    boot.current.mount.update(served);
  }, [db, engine, served]);
}

/** A network that never answers keeps no till from starting anew. */
const LETS_GO_WITHIN_MS = 5000;

/**
 * Loads the app's scripts anew. Android keeps the old ones' server open, and with its port taken no handheld would find
 * this till until somebody restarts the device.
 */
export async function reloadWithoutLan(reload: () => Promise<void>): Promise<void> {
  const left = booted;
  await Promise.race([left?.mount.stop(), pause(LETS_GO_WITHIN_MS)]);
  try {
    await reload();
  } catch (error) {
    if (left && left === booted) left.mount.update(left.session);
    throw error;
  }
}

import { useFocusEffect, useRoute } from '@react-navigation/native';
import { useCallback, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { StoredRead } from '../../store/db/stored-read';
import { readMenuInForce } from '../../store/session/menu-in-force';
import { HANDHELD_UNREACHABLE_NOTICE, subscribeLinkState, type LinkState } from '../../sync/link-state';
import { onManualSync } from '../../sync/pull/layout-listeners';
import { collectGarbageSoon } from '../../ui/kit/collect-garbage-soon';
import { hasRoute, useShell } from '../../ui/navigation/shell';
import { useTill } from '../../ui/navigation/till';
import { usePosNavigation } from '../../ui/navigation/use-pos-navigation';
import type { CallerToServe, RouteName } from '../../ui/routes/route-params';
import { RegisterPage, type RegisterHost } from './register-page';
import type { RegisterState } from './register-state';

export interface RegisterPageOptions {
  orderId: string | null;
  caller?: CallerToServe;
  openFulfillment: boolean;
  tellDisplay: RegisterHost['tellDisplay'];
}

/** One page for the life of the screen, whatever orders come and go on it. */
export function useRegisterPage({
  orderId,
  caller,
  openFulfillment,
  tellDisplay,
}: RegisterPageOptions): [RegisterPage, RegisterState] {
  const { db, engine } = useTill();
  const host = useHost(tellDisplay);
  const [page] = useState(() => new RegisterPage(db, engine, orderId, host, caller));
  useLayoutEffect(() => page.serve(host));
  // A request for one more new order names nothing else than the last, but comes with parameters of its own.
  const { params } = useRoute();
  useLayoutEffect(() => page.open(orderId, caller), [page, orderId, caller, params]);
  useEffect(() => {
    if (openFulfillment) page.showFulfillment();
  }, [page, orderId, caller, openFulfillment]);
  useEffect(() => engine.subscribe(page.refresh), [engine, page]);
  useEffect(() => subscribeLinkState((link) => forgetIsolation(page, link)), [page]);
  useEffect(() => followCatalogue(page), [page]);
  useEffect(() => onManualSync(page.takeNewLayout), [page]);
  useFocusEffect(
    useCallback(() => {
      const leave = page.comeToFront();
      return () => {
        leave();
        collectGarbageSoon();
      };
    }, [page]),
  );
  const state = useSyncExternalStore(page.subscribe, page.getState, page.getState);
  useEffect(() => collectGarbageSoon, [state.visit]);
  return [page, state];
}

/** The names of tables, covers and rights stand there too: whatever changes with the menu has the page drawn again. */
function followCatalogue(page: RegisterPage): () => void {
  const stored = new StoredRead(page.db);
  stored.read(readMenuInForce);
  return stored.follow(() => stored.read(page.readMenuInForce));
}

/** What a handheld couldn't send leaves by itself as soon as somebody is in reach, and the kitchen mustn't get it twice. */
function forgetIsolation(page: RegisterPage, link: LinkState): void {
  if (link !== 'none' && page.state.failure === HANDHELD_UNREACHABLE_NOTICE) page.forgetFailure();
}

const EXITS: Record<Parameters<RegisterHost['leave']>[0], RouteName> = {
  takeaway: 'Takeaway',
  delivery: 'Delivery',
  floor: 'Floor',
};

function useHost(tellDisplay: RegisterHost['tellDisplay']): RegisterHost {
  const navigation = usePosNavigation();
  const shell = useShell();
  return {
    tellDisplay,
    show: (orderId) => navigation.setParams({ orderId, caller: undefined, openFulfillment: undefined }),
    leave(target) {
      const route = EXITS[target];
      if (!hasRoute(shell, route)) navigation.popTo('Home');
      else if (route === 'Floor') navigation.navigate('Floor');
      else navigation.popTo(route as 'Takeaway' | 'Delivery');
    },
  };
}

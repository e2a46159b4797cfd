import { StackActions } from '@react-navigation/native';
import { useCallback } from 'react';
import { COUNTER, EXIT_SESSION, SELL_GIFT_CARD, type MenuVoice } from '../../accounts/access/side-menu-voices';
import { authorize } from '../../accounts/authorize/authorize';
import { grantChangeTill } from '../../accounts/authorize/change-till-grant';
import type { LocalDb } from '../../store/local-db';
import { useExitSession } from '../../ui/navigation/exit-session';
import { goToPlace } from '../../ui/navigation/go-to-place';
import { leaveAll } from '../../ui/navigation/leave-guard';
import { posNavigationRef } from '../../ui/navigation/pos-navigation-ref';
import type { RegisterParams } from '../../ui/routes/route-params';
import { hasRoute, useShell } from '../../ui/navigation/shell';
import { useTill } from '../../ui/navigation/till';
import { isCounterRegister, openCounterOrder } from '../../orders/counter-orders';

interface VoiceActionsOptions {
  locationId: string | null;
  tillSession: boolean;
  sellGiftCard?: (open: true) => void;
}

/** What a voice of the menu does; undefined where this till has no screen for it. */
export function useVoiceActions({ locationId, tillSession, sellGiftCard }: VoiceActionsOptions) {
  const { db } = useTill();
  const shell = useShell();
  const exitSession = useExitSession();

  return useCallback(
    ({ target, action }: MenuVoice): (() => void) | undefined => {
      if (target && hasRoute(shell, target)) return () => goToPlace(target);
      if (action === COUNTER && locationId && hasRoute(shell, 'Register')) return () => openCounter(db, locationId);
      if (action === SELL_GIFT_CARD && sellGiftCard) return () => sellGiftCard(true);
      if (action === EXIT_SESSION) return () => leaveAll(() => void leaveSession(tillSession, exitSession));
      return undefined;
    },
    [db, locationId, tillSession, sellGiftCard, shell, exitSession],
  );
}

async function leaveSession(tillSession: boolean, exitSession: () => void): Promise<void> {
  if (tillSession) {
    if ((await authorize({ gesture: 'changeTill' })) === null) return;
    grantChangeTill();
  }
  exitSession();
}

/** Brings a counter order in front, above whatever is open: back returns there. */
function openCounter(db: LocalDb, locationId: string): void {
  const front = posNavigationRef.getCurrentRoute();
  if (front?.name === 'Register' && isCounterRegister(db, locationId, front.params as RegisterParams)) return;
  const orderId = openCounterOrder(db, locationId);
  posNavigationRef.dispatch(StackActions.push('Service', { screen: 'Register', params: { orderId } }));
}

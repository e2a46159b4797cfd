import { useNavigation, usePreventRemove } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';

type Held = (leave: () => void) => void;

/** Of the pages that can't be left, the last one is in front. */
const holding: Held[] = [];

/** For a way out that is no step from page to page, and yet ends them all: another account, another till. */
export function leaveAll(leave: () => void): void {
  const hold = holding.at(-1);
  if (hold) hold(leave);
  else leave();
}

/**
 * While `unsaved`, the calling screen can't be left: not by the app bar, the back button, the side menu or its own
 * `goBack`, nor by what calls `leaveAll`. Each attempt is handed to `onHeld` as an action that carries it out, now, later or never.
 */
export function useLeaveGuard(unsaved: boolean, onHeld: Held): void {
  const navigation = useNavigation();
  usePreventRemove(unsaved, ({ data }) => onHeld(() => navigation.dispatch(data.action)));
  const hold = useEffectEvent(onHeld);
  useEffect(() => {
    if (!unsaved) return;
    const held: Held = (leave) => hold(leave);
    holding.push(held);
    return () => void holding.splice(holding.indexOf(held), 1);
  }, [unsaved]);
}

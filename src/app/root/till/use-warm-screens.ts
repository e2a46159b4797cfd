import { useEffect } from 'react';
import { whenIdle } from '../../../ui/kit/user-activity';
import { loadAllScreens } from '../../../ui/pages/lazy-screens';

const QUIET_MS = 1000;
const MAX_WAIT_MS = 30_000;

/** Loads the other pages while nobody touches the till: then they open at once, and without the network. */
export function useWarmScreens(): void {
  useEffect(() => {
    let isWanted = true;
    void loadAllScreens(async () => {
      await whenIdle(QUIET_MS, MAX_WAIT_MS);
      return isWanted;
    });
    return () => {
      isWanted = false;
    };
  }, []);
}

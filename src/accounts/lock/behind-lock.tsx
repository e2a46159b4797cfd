import type { ReactNode } from 'react';
import { WindowsWait } from '../../ui/kit/surfaces/windows-wait';
import { useTillAccounts } from '../session/linked-accounts/till-accounts';

/**
 * What goes on behind a locked till may have something to ask, such as who prints from now on. It waits for somebody who
 * has come in: over the lock page anybody could answer.
 */
export function BehindLock({ children }: { children: ReactNode }) {
  const { locked } = useTillAccounts();
  return <WindowsWait value={locked}>{children}</WindowsWait>;
}

import type { BusinessAccess } from '../../accounts/access/business-access';
import { noTillHasVoices } from '../../accounts/access/side-menu-voices';
import { firstPhaseAfterLogin } from '../../accounts/access/till-access';
import { workMenuOf } from '../../accounts/access/work-menu';
import { authClient } from '../../accounts/session/auth';
import { listAccounts, lockTill } from '../../accounts/session/linked-accounts/till-accounts';
import { tillGateKey } from '../../store/permissions/till-gate';
import type { TillSession } from '../../store/session/till-session';

/** The part of the app that somebody has in front of them. */
export type Phase =
  | { name: 'boot' }
  | { name: 'login'; email: string }
  /** Nothing is known of the user, and the cloud can't be asked. */
  | { name: 'offline' }
  /** Business, location and till are being chosen; `opensByItself` is off once somebody has left a till. */
  | { name: 'session'; access: BusinessAccess | null; opensByItself: boolean }
  /** A till at work. Its navigation starts again from the first page with each round. */
  | { name: 'till'; session: TillSession; round: number }
  /** Work that needs no till, where it was chosen already. `fromMemory` says that the cloud couldn't be asked. */
  | { name: 'noTill'; access: BusinessAccess; locationId: string | null; fromMemory?: true };

const SIGNED_IN: ReadonlySet<Phase['name']> = new Set(['session', 'till', 'noTill']);

export const isSignedIn = ({ name }: Phase): boolean => SIGNED_IN.has(name);

/**
 * Where a start leads, without asking anybody. With a session that has ended, whoever was at work signs in again; where
 * colleagues still have theirs, that happens at the lock page, which lets them in as well.
 */
export function startPhase(): 'session' | 'login' {
  if (authClient.hasStoredSession()) return 'session';
  if (!listAccounts().some(({ hasSession }) => hasSession)) return 'login';
  lockTill();
  return 'session';
}

/** Whether there is anything to do without a till. */
export function findsWork({ access }: BusinessAccess): boolean {
  const { open, checklists } = workMenuOf(access);
  return noTillHasVoices({ works: open, checklists }, (key) =>
    access.permissions.includes(tillGateKey(key, access.knownKeys)),
  );
}

/** Without the cloud's word about the user, a device that was a till goes on as one. */
export function phaseAfterSignIn(access: BusinessAccess | null, wasTill: boolean, opensByItself = true): Phase {
  if (access ? firstPhaseAfterLogin(access) === 'session' : wasTill) return { name: 'session', access, opensByItself };
  return access ? { name: 'noTill', access, locationId: null } : { name: 'offline' };
}

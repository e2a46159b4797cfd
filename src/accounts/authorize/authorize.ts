import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';
import type { UserId } from '../../store/permissions/ids';
import { Observed } from '../../platform/observed';
import { useObserved } from '../../ui/kit/observed';
import { activeAccount } from '../session/linked-accounts/till-accounts';
import { accountCan } from './account-can';
import { requiredPermission, type Gesture } from './gestures';

export interface AuthorizeRequest {
  gesture: Gesture;
  /** Where the permission must hold; the location of the till session when absent. */
  locationId?: string;
  /** The product or line that the question names, or how many lines it is about. */
  subject?: string | number;
}

/** A request that waits for somebody to sign it. */
export interface PendingRequest extends Pick<AuthorizeRequest, 'gesture' | 'subject'> {
  /** Tells one request from the next. */
  id: number;
  /** Null when the till doesn't know yet where it works: nobody can sign then. */
  locationId: string | null;
  /** Who was at work when the gesture was made. */
  askedBy: UserId | null;
  settle(signer: UserId | null): void;
}

interface Host {
  db: LocalDb;
  locationId: string | null;
}

let host: Host | null = null;
let lastId = 0;
const pending = new Observed<PendingRequest | null>(null);

/**
 * Asks who answers for a protected gesture: the account at work when it may, else whoever signs in the dialog. Null means
 * that the gesture must not happen. It holds for this one gesture; what is written runs under `withSigner`.
 */
export async function authorize({ gesture, subject, ...request }: AuthorizeRequest): Promise<UserId | null> {
  const locationId = request.locationId ?? host?.locationId ?? null;
  const active = activeAccount()?.userId ?? null;
  if (!host || locationId === null) {
    const missing = { host: host !== null, locationId: locationId !== null };
    log.warn('account: autorizzazione non disponibile', gesture, missing);
    if (!host) return null;
  } else if (active && accountCan(host.db, active, locationId, requiredPermission(gesture))) {
    return active;
  }
  return new Promise((resolve) => {
    // The till has one dialog: who asked before is refused.
    pending.get()?.settle(null);
    const own: PendingRequest = {
      id: ++lastId,
      gesture,
      subject,
      locationId,
      askedBy: active,
      settle: (signer) => {
        resolve(signer);
        if (pending.get() === own) pending.set(null);
      },
    };
    pending.set(own);
  });
}

export const useAuthorize = () => authorize;

/** Whether the account at work could sign the gesture itself. */
export function activeCanSign(db: LocalDb, gesture: Gesture, locationId: string): boolean {
  const active = activeAccount();
  return active !== null && accountCan(db, active.userId, locationId, requiredPermission(gesture));
}

/** Signs the request for somebody who has just shown their password, as far as they may. */
export function signAs(db: LocalDb, userId: UserId, { gesture, locationId, settle }: PendingRequest): void {
  if (locationId !== null && accountCan(db, userId, locationId, requiredPermission(gesture))) settle(userId);
}

/** Tells where requests are checked from now on. It outlives the dialog, so that a gesture made in between is still judged. */
export function hostRequests(db: LocalDb, locationId: string | null): void {
  host = { db, locationId };
}

export const usePendingRequest = (): PendingRequest | null => useObserved(pending);

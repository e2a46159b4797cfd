/*
 * Works out from the headers of a call who is acting, from which place and device, and whether a
 * password was given lately enough to have a valid proof. The sender must always be signed in;
 * actorOf then decides whether the call counts as the sender's own or as somebody else's. Headers
 * that are absent become null.
 */
import type { CloudContext } from './context';
import type { UserRecord } from './identity/records';
import { refusal } from './refusal';
import { verifyIdToken } from './sign-in/jwt';
import type { CloudState } from './state';

/** As HTTP has them: names in lower case. A subscription's connection parameters are the same. */
export type RequestHeaders = Readonly<Record<string, string | undefined>>;

export type Caller = Pick<
  CloudContext,
  'commandId' | 'deviceId' | 'forwardedBy' | 'locationId' | 'origin' | 'passwordGivenAt' | 'terminalId' | 'user'
>;

export function callerOf(headers: RequestHeaders, state: CloudState, now: number): Caller {
  // No token, a token that does not verify and a token of an unknown user all end in the same
  // refusal.
  const signedBy = (token: string | undefined): UserRecord => {
    const user = state.users.get(token && verifyIdToken(token, now)?.sub);
    if (!user) throw refusal('UNAUTHENTICATED');
    return user;
  };
  const sender = signedBy(/^Bearer (.+)$/.exec(headers.authorization ?? '')?.[1]);
  // The header holds both ids with a colon between: t1:d1 gives terminal t1 and device d1, while
  // t1 alone leaves the device null.
  const [terminalId = null, deviceId = null] = headers['x-terminal-id']?.split(':') ?? [];
  const actor = actorOf(headers, state, sender, signedBy);
  const proof = verifyIdToken(headers['x-reauth-token'] ?? '', now);
  // The proof counts only if it belongs to the acting user, who may differ from the sender. Its
  // seconds become milliseconds, so 1700000000 turns into 1700000000000.
  return {
    ...actor,
    passwordGivenAt: proof?.sub === actor.user.id ? proof.iat * 1000 : null,
    locationId: headers['x-location-id'] ?? null,
    terminalId,
    deviceId,
    commandId: headers['x-command-id'] ?? null,
    origin: `http://${headers.host ?? 'cloud'}`,
  };
}

/** A till hands on what was done on a handheld, with the token of whoever signed it there if it took a signature. */
function actorOf(
  headers: RequestHeaders,
  state: CloudState,
  sender: UserRecord,
  signedBy: (token: string) => UserRecord,
): Pick<CloudContext, 'forwardedBy' | 'user'> {
  const actorId = headers['x-on-behalf-of'];
  const signerToken = headers['x-till-signer-token'];
  if (!actorId) return { user: sender, forwardedBy: null };
  if (signerToken) return { user: signedBy(signerToken), forwardedBy: null };
  // Without a signature of the actor, the sender vouches for the call and is kept in forwardedBy.
  const user = state.users.get(actorId);
  if (!user) throw refusal('PERMISSION_DENIED', undefined, { message: `Nobody is called ${actorId}` });
  return { user, forwardedBy: sender };
}

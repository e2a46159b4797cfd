import { authorize } from '../../../accounts/authorize/authorize';
import type { AuthClient } from '../../../accounts/session/auth-client';
import { sessionFor } from '../../../accounts/session/linked-accounts/till-accounts';

/** Asks who answers for moving the hub to this device; null when nobody does. */
export async function hubTransferAuth(locationId: string): Promise<{ auth?: AuthClient } | null> {
  const signer = await authorize({ gesture: 'transferHub', locationId });
  return signer && { auth: sessionFor(signer) ?? undefined };
}

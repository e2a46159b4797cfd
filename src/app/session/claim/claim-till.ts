import type { AuthClient } from '../../../accounts/session/auth-client';
import { authClient } from '../../../accounts/session/auth';
import { getOrCreateDeviceToken } from '../../../api/device-token';
import { executeGraphql } from '../../../api/execute-graphql';
import type { GraphqlCallOptions } from '../../../api/graphql-executor';
import { PosClaimTerminalDocument } from '../../../api/operations/orders/claims';
import { PosIotAccessDocument } from '../../../api/operations/tills/iot';
import { onceDiskIsWell } from '../../../store/db/once-disk-is-well';
import type { LocalDb } from '../../../store/local-db';
import { log } from '../../../platform/log';
import { houseInstant } from '../../../store/server-clock';
import { terminalInUseOf, type TerminalHolder } from '../../../store/session/terminal-holder';
import { isSavedTill } from '../../../store/session/till-session';
import { isHandheldDevice, noteTakeOver, readTerminalClaimLost } from '../../../store/settings/session-choice';
import { localDeviceLabel } from './device-label';

export type ClaimOutcome =
  | { kind: 'claimed'; wasFree: boolean }
  | { kind: 'in_use'; holder: TerminalHolder }
  | { kind: 'failed'; error: unknown };

interface ClaimRequest {
  locationId: string;
  terminalId: string;
  /** From the device that holds it; otherwise the till is claimed only when no other does. */
  takeOver: boolean;
  /** The session of whoever authorised the claim, when that isn't the account at work. */
  auth?: AuthClient;
}

export const TAKE_OVER_FAILED = 'Non riesco a prendere la cassa: controlla la rete e riprova.';

/** Tells the cloud that the till is this device's now. It doesn't throw: a till must open without the network. */
export async function claimTill(db: LocalDb, { auth, ...claim }: ClaimRequest): Promise<ClaimOutcome> {
  try {
    const deviceId = await getOrCreateDeviceToken();
    // Nobody asks whose the till was that this device has had all along.
    const isKept = isSavedTill(db, claim) && !isHandheldDevice(db);
    const wasFree = !claim.takeOver && !isKept && (await isFree({ ...claim, deviceId }));
    const input = { ...claim, deviceId, deviceLabel: localDeviceLabel(db) };
    await executeGraphql(PosClaimTerminalDocument, { input }, auth && (await signedBy(auth)));
    // The till is this device's, whatever the disk says.
    void onceDiskIsWell(() => {
      if (claim.takeOver || readTerminalClaimLost(db)) noteTakeOver(db, houseInstant());
    });
    log.info(claim.takeOver ? 'cassa: presa da un altro dispositivo' : 'cassa: presa', claim.terminalId);
    return { kind: 'claimed', wasFree };
  } catch (error) {
    const holder = terminalInUseOf(error);
    if (holder) return { kind: 'in_use', holder };
    log.warn('cassa: presa non riuscita', error);
    return { kind: 'failed', error };
  }
}

/** No other device has it. The cloud gives away one that is only silent, and that may be selling without internet. */
const isFree = ({ locationId, terminalId, deviceId }: { locationId: string; terminalId: string; deviceId: string }) =>
  executeGraphql(PosIotAccessDocument, { locationId, terminalId, deviceId }).then(
    () => true,
    () => false,
  );

/** The cloud checks the rights of whoever signs, and notes who asked. */
async function signedBy(auth: AuthClient): Promise<GraphqlCallOptions> {
  const requester = await authClient.getIdToken();
  return { auth, headers: requester ? { 'x-till-requester-token': requester } : undefined };
}

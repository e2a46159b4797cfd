import { GraphqlRequestError, type GraphqlExecutor } from '../../api/graphql-executor';
import { PosTillAccountDocument, type TillAccountAnswer } from '../../api/operations/tills/identity';
import { fullName } from '../../domain/customers/full-name';
import type { PermissionKey } from '../../domain/permission-keys';
import { log } from '../../platform/log';
import type { LocalDb } from '../local-db';
import { readAccountPermissions } from '../permissions/account-permissions';
import type { LocationId, UserId } from '../permissions/ids';
import { houseInstant } from '../server-clock';
import { writePersonId } from '../settings/operator';

export interface AccountProfile {
  displayName: string | null;
  roleName: string | null;
}

/** An account that can sign its own requests. */
export interface LinkedAccount extends GraphqlExecutor {
  userId: UserId;
}

/** What the stores need of the accounts that share the till. */
export interface LinkedAccounts {
  /** The account using the till now. */
  activeUserId(): UserId | null;
  all(): readonly LinkedAccount[];
  onProfile(userId: UserId, profile: AccountProfile): void;
  onActiveLocationLost?(userId: UserId): void;
}

/** The active account's executor, with the others beside it when several people share the till. */
export interface AccountExecutor extends GraphqlExecutor {
  linkedAccounts?: LinkedAccounts;
}

export function writeAccountPermissions(
  db: LocalDb,
  userId: UserId,
  locationId: LocationId,
  keys: readonly PermissionKey[],
): void {
  const text = JSON.stringify([...new Set(keys)]);
  // They are asked for again and again, and each write has every open page read its rights anew.
  if (text === JSON.stringify(readAccountPermissions(db, locationId, userId))) return;
  db.run(
    `INSERT INTO till_account_permission (user_id, location_id, keys_json, synced_at) VALUES (?, ?, ?, ?)
      ON CONFLICT (user_id, location_id) DO UPDATE SET keys_json = excluded.keys_json, synced_at = excluded.synced_at`,
    [userId, locationId, text, houseInstant()],
  );
}

/**
 * The keys that hold on this till now, after an answer for the account `askedBy`. Somebody else may have taken over the
 * till while it was on its way: they get their own rights, never those of the one before.
 */
export function permissionsInForce(
  db: LocalDb,
  locationId: LocationId,
  accounts: LinkedAccounts | undefined,
  askedBy: UserId | null,
  answered: readonly PermissionKey[],
): readonly PermissionKey[] {
  const active = accounts?.activeUserId() ?? askedBy;
  return active === null || active === askedBy ? answered : (readAccountPermissions(db, locationId, active) ?? []);
}

/** The server's word that the account may not work at the location it asked about. */
export const outOfLocationScope = (error: unknown) =>
  error instanceof GraphqlRequestError && error.extensions?.rule === 'location_not_in_scope';

export const askTillAccount = (executor: GraphqlExecutor, businessId: string, locationId: LocationId) =>
  executor.execute(PosTillAccountDocument, { businessId }, { headers: { 'x-location-id': locationId } });

/**
 * Asks what each account may do at the location, so that the till can be handed over without the network. It fails only
 * when the device can't keep the answers.
 */
export async function syncLinkedAccounts(
  db: LocalDb,
  locationId: LocationId,
  businessId: string,
  accounts: LinkedAccounts,
): Promise<void> {
  for (const account of accounts.all()) {
    const { userId } = account;
    const answer = await askTillAccount(account, businessId, locationId).catch((error: unknown) => {
      if (outOfLocationScope(error)) return 'lost';
      log.info('account: permessi non aggiornati', error);
      return null;
    });
    if (answer === null) continue;
    // First of all: the till must not stay open to them when that can't be written.
    if (answer === 'lost' && userId === accounts.activeUserId()) accounts.onActiveLocationLost?.(userId);
    writeAccountPermissions(db, userId, locationId, answer === 'lost' ? [] : answer.myPermissions);
    if (answer === 'lost') continue;
    // They may take over a handheld for the first time while the internet is gone.
    writePersonId(db, userId, answer.me.id);
    accounts.onProfile(userId, profileIn(answer, businessId));
  }
}

export const profileIn = ({ me, myBusinesses }: TillAccountAnswer, businessId: string): AccountProfile => ({
  displayName: fullName(me) || null,
  roleName: myBusinesses.find(({ id }) => id === businessId)?.myRoleName ?? null,
});

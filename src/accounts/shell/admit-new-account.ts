import { GraphqlRequestError } from '../../api/graphql-executor';
import { PosTillAccountDocument } from '../../api/operations/tills/identity';
import type { PermissionKey } from '../../domain/permission-keys';
import { log } from '../../platform/log';
import { outOfLocationScope, profileIn, writeAccountPermissions } from '../../store/identity/linked-accounts';
import type { LocalDb } from '../../store/local-db';
import { hasLocationAccess } from '../../store/permissions/account-permissions';
import type { LocationId } from '../../store/permissions/ids';
import { readBusinessId } from '../../store/settings/session-identity';
import { executorOf } from '../access/till-catalog-deps';
import type { LinkOptions, TillAccount } from '../session/linked-accounts/account-store';
import {
  admitAccount,
  listAccounts,
  removeAccount,
  sessionFor,
  signInAccount,
  updateAccountProfile,
} from '../session/linked-accounts/till-accounts';

const ADD_PERMISSION = 'tillAccount.add';

/** The login screen tells its failures apart by their names. */
export class TillAccountNotAllowed extends Error {
  override readonly name = 'TillAccountNotAllowed';

  constructor() {
    super(ADD_PERMISSION);
  }
}

/**
 * Signs somebody in on a device that is a till. Whoever isn't linked to it yet must be admitted first, and so must whoever
 * had no access to the location: the office may have given it since.
 */
export async function signInToTill(
  db: LocalDb,
  locationId: LocationId | null,
  email: string,
  password: string,
  options?: Pick<LinkOptions, 'guarded'>,
): Promise<TillAccount> {
  const account = await signInAccount(email, password, { ...options, onTrial: true });
  const { userId } = account;
  const isLinked = listAccounts().some((linked) => linked.userId === userId);
  if (!isLinked || (locationId && !hasLocationAccess(db, locationId, userId))) {
    await admitNewAccount(db, locationId, account);
    admitAccount(userId);
  }
  return account;
}

/**
 * Whether a newly linked account may stay is its own right in the business, whoever is at the till. Without an answer it
 * stays: a restaurant whose line is down needs its people.
 */
async function admitNewAccount(
  db: LocalDb,
  locationId: LocationId | null,
  { userId }: Pick<TillAccount, 'userId'>,
): Promise<void> {
  const businessId = readBusinessId(db);
  const session = sessionFor(userId);
  if (businessId === null || !session) return;

  const headers = locationId ? { 'x-location-id': locationId } : undefined;
  let permissions: readonly PermissionKey[];
  try {
    const answer = await executorOf(session).execute(PosTillAccountDocument, { businessId }, { headers });
    permissions = answer.myPermissions;
    updateAccountProfile(userId, profileIn(answer, businessId));
  } catch (error) {
    if (locationId && outOfLocationScope(error)) return writeAccountPermissions(db, userId, locationId, []);
    if (!isRefusal(error)) return log.info('account: permessi del nuovo account non letti', error);
    permissions = [];
  }
  if (!permissions.includes(ADD_PERMISSION)) {
    removeAccount(userId);
    throw new TillAccountNotAllowed();
  }
  if (locationId) writeAccountPermissions(db, userId, locationId, permissions);
}

const isRefusal = (error: unknown) =>
  error instanceof GraphqlRequestError &&
  (error.code === 'PERMISSION_DENIED' || error.httpStatus === 401 || error.httpStatus === 403);

import { accountCan } from '../../accounts/authorize/account-can';
import type { AuthClient } from '../../accounts/session/auth-client';
import type { TillAccount } from '../../accounts/session/linked-accounts/account-store';
import type { GraphqlExecutor } from '../../api/graphql-executor';
import { PosDiscardedOrdersDocument, type DiscardedOrder } from '../../api/operations/orders/past-orders';
import type { LocalDb } from '../../store/local-db';

const DISCARDED_READ_KEY = 'order.discardedRead';
const SHOWN = 100;

/** Who of the people linked to the till may see the discarded orders. */
export const discardedReaders = (db: LocalDb, accounts: readonly TillAccount[], locationId: string): TillAccount[] =>
  accounts.filter(({ userId, hasSession }) => hasSession && accountCan(db, userId, locationId, DISCARDED_READ_KEY));

export interface PasswordGate {
  verifyPassword(userId: string, password: string): Promise<'ok' | 'unavailable' | 'wrong'>;
  sessionFor(userId: string): Pick<AuthClient, 'getIdToken'> | null;
}

export interface DiscardedOrders {
  orders: readonly DiscardedOrder[];
  /** There are older ones, which this till doesn't show. */
  hasMore: boolean;
}

export type DiscardedReadOutcome = ({ kind: 'ok' } & DiscardedOrders) | { kind: 'unavailable' | 'wrong' };

/** Reads the discarded orders as the account whose password was just given, whoever is at work. */
export async function readDiscardedOrders(
  { verifyPassword, sessionFor }: PasswordGate,
  cloud: GraphqlExecutor,
  { userId, password, locationId }: { userId: string; password: string; locationId: string },
): Promise<DiscardedReadOutcome> {
  const answer = await verifyPassword(userId, password);
  if (answer !== 'ok') return { kind: answer };
  const session = sessionFor(userId);
  const token = await session?.getIdToken();
  if (!session || !token) return { kind: 'unavailable' };
  const { ordersByLocation } = await cloud.execute(
    PosDiscardedOrdersDocument,
    { locationId, first: SHOWN },
    { auth: session, headers: { 'x-reauth-token': token } },
  );
  return { kind: 'ok', orders: ordersByLocation.nodes, hasMore: ordersByLocation.hasMore };
}

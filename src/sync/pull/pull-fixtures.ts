import type { GraphqlExecutor, OperationDocument } from '../../api/graphql-executor';
import type { ServerOrder } from '../../api/operations/orders/orders';
import { snapshotOf } from '../snapshots/snapshot-fixtures';

/** An order without lines, as the cloud's lists have it. */
export function listedOrder(id: string, facts: Partial<ServerOrder> = {}): ServerOrder {
  const { askedAt: _askedAt, items: _items, ...order } = snapshotOf(id);
  return { ...order, origin: 'staff', displayNumber: '12', totalCents: 0, items: [], ...facts };
}

/** A cloud for tests that gives the prepared answers one after the other, and notes with which variables it was asked. */
export function answering(...answers: (object | Error)[]) {
  const asked: Record<string, unknown>[] = [];
  const execute = async <Data, Variables>(_document: OperationDocument<Data, Variables>, variables?: Variables) => {
    asked.push({ ...variables });
    const answer = answers[Math.min(asked.length, answers.length) - 1];
    if (answer instanceof Error) throw answer;
    return answer as Data;
  };
  const executor: GraphqlExecutor = { execute };
  return { executor, asked };
}

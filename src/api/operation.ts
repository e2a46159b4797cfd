import type { JsonObject } from '../domain/json';
import { fieldsOf, type Selection } from './fields-of';
import { graphql, type OperationDocument } from './graphql-executor';

/** An operation that asks for all that its answer is said to hold. `head` is what stands before its first brace. */
export const operation = <Answer, Variables = JsonObject>(
  head: string,
  selection: Selection<Answer>,
): OperationDocument<Answer, Variables> => graphql(() => `${head} { ${fieldsOf<Answer>(selection)} }`);

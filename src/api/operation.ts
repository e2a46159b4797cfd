import type { JsonObject } from '../domain/json';
import { fieldsOf, type AnswerOf, type Fields } from './fields-of';
import { graphql, type OperationDocument } from './graphql-executor';

/** An operation with the fields that it asks for. `head` is what stands before its first brace. */
export const operation =
  <Variables = JsonObject>(head: string) =>
  <Selected extends Fields>(selected: Selected): OperationDocument<AnswerOf<Selected>, Variables> =>
    graphql(() => `${head} { ${fieldsOf(selected)} }`);

import { GraphqlRequestError, type GraphqlExecutor, type OperationDocument } from '../../src/api/graphql-executor';
import { operationText } from '../../src/api/operation-text';
import type { JsonObject } from '../../src/domain/json';
import { askAs } from './ask-as';
import type { Cloud } from './cloud';

/** What becomes of an operation's answer on its way: another answer, or an error. */
type Twists = Record<string, (answer: never) => unknown>;

/** A user's executor on a cloud in this process, for what is tested below the transport. Twists are by operation name. */
export function executorAs(cloud: Cloud, userId: string, twists: Twists = {}): GraphqlExecutor {
  return {
    async execute<Data, Variables>(
      document: OperationDocument<Data, Variables>,
      variables?: Variables,
      options?: { headers?: Record<string, string> },
    ): Promise<Data> {
      const { data, refusal } = askAs(cloud, userId)(
        document as OperationDocument,
        variables as JsonObject,
        options?.headers,
      );
      if (refusal) throw refused(refusal as JsonObject);
      const answer = JSON.parse(JSON.stringify(data));
      const name = /(?:query|mutation) (\w+)/.exec(operationText(document))![1]!;
      return (twists[name]?.(answer as never) ?? answer) as Data;
    },
  };
}

const refused = (extensions: JsonObject) =>
  new GraphqlRequestError('refused', { extensions, code: extensions.code as string, serverAnswered: true });

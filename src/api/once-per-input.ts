import { serverAnswered, type GraphqlExecutor, type OperationDocument } from './graphql-executor';
import { operationText } from './operation-text';
import { newId } from '../platform/random/new-id';

/**
 * Sends changes that the cloud does once, however often somebody presses the button: the same input goes out under the
 * same command id until its whole operation has succeeded, or the cloud has said no to it.
 */
export function oncePerInput({ execute }: GraphqlExecutor) {
  const commandIds = new Map<string, string>();

  /** What comes `afterwards` belongs to the operation: while it fails, nothing of it is done a second time. */
  return async function send<Answer, Variables, Result = Answer>(
    document: OperationDocument<Record<string, Answer>, Variables>,
    variables: Variables,
    afterwards?: (answer: Answer) => Promise<Result>,
  ): Promise<Result> {
    const key = operationText(document) + JSON.stringify(variables);
    const commandId = commandIds.get(key) ?? newId();
    commandIds.set(key, commandId);
    const headers = { 'x-command-id': commandId };
    const data = await execute(document, variables, { headers }).catch((error: unknown) => {
      if (serverAnswered(error)) commandIds.delete(key);
      else commandIds.set(key, commandId);
      throw error;
    });
    const answer = Object.values(data)[0]!;
    const result = afterwards ? await afterwards(answer) : (answer as unknown as Result);
    // Whoever asks for the same after this wants it anew: a work put on hold, resumed and put on hold again.
    commandIds.clear();
    return result;
  };
}

import { onePerApp } from '../platform/app-memory';
import { newId } from '../platform/random/new-id';
import {
  serverAnswered,
  type GraphqlCallOptions,
  type GraphqlExecutor,
  type OperationDocument,
} from './graphql-executor';

/**
 * For a call that takes or gives value. When a line breaks, browsers and phones send the same call again by themselves, and
 * nobody hears of it: by its id the cloud knows that it has done the work.
 */
export const once = (commandId = newId()): GraphqlCallOptions => ({ headers: { 'x-command-id': commandId } });

/** The same for one whose answer may be lost. Made again under its id it is the same call, whichever arrives first. */
export async function callOnce<Data, Variables>(
  cloud: GraphqlExecutor,
  document: OperationDocument<Data, Variables>,
  variables: Variables,
  command = once(),
): Promise<Data> {
  const call = () => cloud.execute(document, variables, command);
  try {
    return await call();
  } catch (error) {
    if (serverAnswered(error)) throw error;
    return call();
  }
}

const unanswered = onePerApp(() => new Map<string, GraphqlCallOptions>());

/**
 * For a call that somebody may make again after nobody has answered it. What it asks for may have been done: until there is an
 * answer, whoever asks for `what` again makes the same call.
 */
export function sameUntilAnswered(what: string) {
  const before = unanswered().get(what);
  const command = before ?? once();
  unanswered().set(what, command);
  return { command, isAskedAgain: before !== undefined, answered: () => void unanswered().delete(what) };
}

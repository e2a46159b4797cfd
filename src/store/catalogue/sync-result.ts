import { GraphqlRequestError, serverAnswered } from '../../api/graphql-executor';

/** How a download of catalogue data ended. Callers put their own sentence to it. */
export type SyncResult =
  | { status: 'applied'; summary: string }
  /** Nothing new since the last download. */
  | { status: 'unchanged' }
  /** The answer looked like a server's fault: the till keeps what it has. */
  | { status: 'refused' }
  | { status: 'failed'; message: string; isFinal?: true }
  /** Another download was running, and the caller only wanted news. */
  | { status: 'busy' }
  /** The last download is too recent to ask again. */
  | { status: 'fresh' };

/** How each platform's HTTP client begins when it reaches nobody. Android's goes on with the cause, in English. */
const UNREACHABLE = /^(fetch failed|Failed to fetch|Network request failed)/;

export function messageOf(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  // A server that can't reach another one may answer in the same words.
  if (!(error instanceof GraphqlRequestError) && UNREACHABLE.test(error.message)) {
    return 'nessuna rete: il server non è raggiungibile';
  }
  if (error.message.startsWith('no answer within ')) {
    return 'il server non ha risposto in tempo: controlla la rete';
  }
  if (error instanceof GraphqlRequestError && error.httpStatus !== undefined) {
    return 'il server ha risposto con un errore: riprova tra poco';
  }
  return error.message;
}

/** The cloud was asked too often, by a session that has expired, or is in trouble itself. */
const NOT_NOW: ReadonlySet<string | undefined> = new Set(['THROTTLED', 'UNAUTHENTICATED', 'INTERNAL_SERVER_ERROR']);

/** A cloud of another version doesn't know the question, or whoever is at work may not ask it: there is no more to read. */
export const isFinal = (error: unknown): boolean =>
  serverAnswered(error) && error.httpStatus !== 401 && !NOT_NOW.has(error.code);

export const failed = (error: unknown): SyncResult => ({
  status: 'failed',
  message: messageOf(error),
  ...(isFinal(error) && { isFinal: true }),
});

export const isToAskAgain = (result: SyncResult): boolean => result.status === 'failed' && !result.isFinal;

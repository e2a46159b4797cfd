import { createClient, type Client } from 'graphql-ws/client';
import { noteCloudLine, noteCloudReturn } from './cloud-line';
import { clientVersion } from './device-info';
import { activeIdToken, graphqlEndpoint } from './execute-graphql';
import type { OperationDocument } from './graphql-executor';
import { operationText } from './operation-text';
import { terminalIdHeader } from './request-identity';

const KEEP_ALIVE_MS = 10_000;
const PONG_TIMEOUT_MS = 5000;
const LONGEST_RETRY_WAIT_MS = 30_000;

let client: Client | null = null;

/** One connection for all subscriptions. It is there while there are any. */
export const getGraphqlWsClient = (): Client => (client ??= createGraphqlWsClient());

export const toWsUrl = (address: string): string => address.replace(/^http/, 'ws');

function createGraphqlWsClient(): Client {
  let silence: ReturnType<typeof setTimeout> | undefined;
  const created = createClient({
    url: () => toWsUrl(graphqlEndpoint()),
    connectionParams,
    // A restaurant's line comes and goes all evening.
    retryAttempts: Infinity,
    shouldRetry: () => true,
    retryWait: (setbacks) => {
      const ms = Math.min(1000 * 2 ** setbacks, LONGEST_RETRY_WAIT_MS);
      return new Promise((resolve) => void setTimeout(resolve, ms * (0.5 + Math.random() / 2)));
    },
    // A till that has left the wireless network isn't told that its connection is gone.
    keepAlive: KEEP_ALIVE_MS,
    on: {
      connected(_socket, _payload, wasLost) {
        noteCloudLine(true);
        if (wasLost) noteCloudReturn();
      },
      // Only an attempt that fails says that there is no way; a connection may end for any reason.
      error: () => noteCloudLine(false),
      ping(received) {
        if (!received) silence = setTimeout(() => created.terminate(), PONG_TIMEOUT_MS);
      },
      pong: () => clearTimeout(silence),
      closed: () => clearTimeout(silence),
    },
  });
  return created;
}

async function connectionParams(): Promise<Record<string, string>> {
  const token = await activeIdToken();
  return {
    'x-client': 'pos',
    'x-client-version': clientVersion(),
    ...terminalIdHeader(),
    ...(token && { authorization: `Bearer ${token}` }),
  };
}

interface SubscriptionHandlers<Data> {
  onNext(data: Data): void;
  /** The subscription has ended, or one of its answers was a refusal. */
  onError?(error: Error): void;
}

/** Answers how to end it. */
export function subscribeGraphql<Data, Variables extends Record<string, unknown>>(
  document: OperationDocument<Data, Variables>,
  variables: Variables,
  { onNext, onError }: SubscriptionHandlers<Data>,
): () => void {
  let isOver = false;
  const end = getGraphqlWsClient().subscribe<Data>(
    { query: operationText(document), variables },
    {
      next({ data, errors }) {
        if (errors) onError?.(toError(errors));
        else if (data) onNext(data);
      },
      error: (failure) => onError?.(toError(failure)),
      complete: () => void (isOver || onError?.(new Error('The cloud has ended the subscription'))),
    },
  );
  return () => {
    isOver = true;
    end();
  };
}

/** Refusals come as a list, a lost connection as the event of its closing. */
function toError(failure: unknown): Error {
  if (failure instanceof Error) return failure;
  if (Array.isArray(failure)) return new Error(failure.map(({ message }) => message).join('; '));
  const { reason = failure } = Object(failure) as { reason?: unknown };
  return new Error(String(reason));
}

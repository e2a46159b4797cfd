import type { DocumentNode } from 'graphql/language';
import { isRecord, type JsonObject } from '../domain/json';
import { newId } from '../platform/random/new-id';
import { noteCloudLine, noteRightRefused } from './cloud-line';
import { clientVersion } from './device-info';
import {
  GraphqlRequestError,
  type GraphqlCallOptions,
  type GraphqlExecutor,
  type OperationDocument,
} from './graphql-executor';
import { operationText } from './operation-text';
import { currentRequestDeviceId, terminalIdHeader } from './request-identity';
import { tellServerDate } from './server-date';

export { graphql } from './graphql-executor';

export const REQUEST_TIMEOUT_MS = 20_000;

type Session = NonNullable<GraphqlCallOptions['auth']>;

let endpoint = '';
let activeSession: Session = { getIdToken: async () => null };

/** Where the cloud answers, and whose token signs a call that names nobody: the active account's. */
export function setGraphqlEndpoint(apiUrl: string, session: Session): void {
  endpoint = apiUrl;
  activeSession = session;
}

export const graphqlEndpoint = (): string => endpoint;
export const activeIdToken = (): Promise<string | null> => activeSession.getIdToken();

/**
 * The one way to the cloud. It never asks twice: whether a call may be repeated is known to whoever makes it.
 * An answer that didn't come for any reason but the time limit fails with the HTTP client's own error.
 */
export async function executeGraphql<Data, Variables>(
  document: OperationDocument<Data, Variables>,
  variables?: Variables,
  options: GraphqlCallOptions = {},
): Promise<Data> {
  const token = await (options.auth ?? activeSession).getIdToken();
  if (!token) throw new GraphqlRequestError('Not authenticated');
  const request = {
    method: 'POST',
    headers: requestHeaders(token, isMutation(document), options),
    body: JSON.stringify({ query: operationText(document), variables: variables ?? {} }),
  };
  const askedBy = currentRequestDeviceId();
  const answer = await exchange(request, options.timeoutMs ?? REQUEST_TIMEOUT_MS);
  // A wiped device gets a new id and may be sold: nothing that was on its way may be stored there.
  if (askedBy !== null && currentRequestDeviceId() !== askedBy) {
    throw new GraphqlRequestError('the device was wiped before the answer came');
  }
  return dataOf(answer) as Data;
}

export const graphqlExecutor: GraphqlExecutor = { execute: executeGraphql };

const isMutation = ({ definitions }: DocumentNode): boolean =>
  definitions.some((definition) => 'operation' in definition && definition.operation === 'mutation');

/**
 * When a line breaks, browsers and phones send the same call again by themselves, and nobody hears of it: by the id of a
 * change the cloud knows that it has done the work. Who may have to ask again brings an id of their own.
 */
function requestHeaders(token: string, isOnce: boolean, { headers, tillPermissions }: GraphqlCallOptions): Headers {
  const all = new Headers(headers);
  if (isOnce && !all.has('x-command-id')) all.set('x-command-id', newId());
  const own = {
    'Content-Type': 'application/json',
    Authorization: `Bearer ${token}`,
    'x-client': 'pos',
    'x-client-version': clientVersion(),
    ...terminalIdHeader(),
    ...(tillPermissions !== false && { 'x-till-permissions': '1' }),
  };
  for (const [name, value] of Object.entries(own)) all.set(name, value);
  return all;
}

/** The limit holds until the last byte: a server that stalls after its headers would otherwise hold up the sync for good. */
async function exchange(request: RequestInit, timeoutMs: number): Promise<unknown> {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), timeoutMs);
  try {
    const response = await fetch(endpoint, { ...request, signal: limit.signal });
    noteCloudLine(response.status < 500);
    // A token refused for its age tells that this device's clock was set anew.
    if (response.status === 401) tellServerDate(response.headers.get('date'));
    if (!response.ok) throw httpFailure(response.status);
    const answer: unknown = await response.json();
    if (isRecord(answer) && ('data' in answer || 'errors' in answer)) tellServerDate(response.headers.get('date'));
    return answer;
  } catch (error) {
    if (!(error instanceof GraphqlRequestError)) noteCloudLine(false);
    if (!limit.signal.aborted) throw error;
    throw new GraphqlRequestError(`no answer within ${timeoutMs}ms`, { timedOut: true });
  } finally {
    clearTimeout(timer);
  }
}

/** A refusal is the server's judgement, unless it only had no time or too many calls. */
function httpFailure(httpStatus: number): GraphqlRequestError {
  const serverAnswered = httpStatus >= 400 && httpStatus < 500 && httpStatus !== 408 && httpStatus !== 429;
  return new GraphqlRequestError(`HTTP ${httpStatus}`, { httpStatus, serverAnswered });
}

function dataOf(answer: unknown): JsonObject {
  const { data, errors } = isRecord(answer) ? answer : {};
  if (Array.isArray(errors) && errors.length > 0) throw graphqlFailure(errors);
  if (!isRecord(data)) throw new GraphqlRequestError('Empty GraphQL response');
  return data;
}

function graphqlFailure(errors: { message: string; extensions?: unknown }[]): GraphqlRequestError {
  const extensions = isRecord(errors[0]!.extensions) ? errors[0]!.extensions : undefined;
  if (extensions?.code === 'PERMISSION_DENIED') noteRightRefused();
  return new GraphqlRequestError(errors.map(({ message }) => message).join('; '), {
    serverAnswered: true,
    extensions,
    code: typeof extensions?.code === 'string' ? extensions.code : undefined,
  });
}

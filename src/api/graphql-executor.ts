import { parse, type DefinitionNode, type DocumentNode } from 'graphql/language';
import type { JsonObject } from '../domain/json';

/** A parsed operation that knows the shape of its answer and of its variables. */
export interface OperationDocument<Data = JsonObject, Variables = JsonObject> extends DocumentNode {
  readonly __types?: (variables: Variables) => Data;
}

/**
 * The parsed document of one operation text, followed by the fragments it spreads, each once.
 * Parsing waits for the first use: a till starts without reading the operations it won't send.
 */
export function graphql<Data = JsonObject, Variables = JsonObject>(
  text: string | (() => string),
  fragments: readonly DocumentNode[] = [],
): OperationDocument<Data, Variables> {
  let definitions: readonly DefinitionNode[] | undefined;
  return {
    kind: 'Document',
    get definitions() {
      definitions ??= [
        ...new Set([
          ...parse(typeof text === 'string' ? text : text(), { noLocation: true }).definitions,
          ...fragments.flatMap((f) => f.definitions),
        ]),
      ];
      return definitions;
    },
  } as OperationDocument<Data, Variables>;
}

export interface GraphqlCallOptions {
  /** Whose token signs the request; the active account when absent. */
  auth?: { getIdToken(): Promise<string | null> };
  timeoutMs?: number;
  headers?: Record<string, string>;
  /** Only `false` has an effect: the request then doesn't ask for the till's permissions. */
  tillPermissions?: boolean;
}

/** What syncs and services receive instead of the transport itself, so that a call can run with another account's credentials. */
export interface GraphqlExecutor {
  execute<Data, Variables>(
    document: OperationDocument<Data, Variables>,
    variables?: Variables,
    options?: GraphqlCallOptions,
  ): Promise<Data>;
}

export interface GraphqlFailure {
  code?: string;
  extensions?: JsonObject;
  httpStatus?: number;
  serverAnswered?: boolean;
  timedOut?: boolean;
}

export class GraphqlRequestError extends Error {
  override readonly name = 'GraphqlRequestError';
  readonly code?: string;
  readonly extensions?: JsonObject;
  readonly httpStatus?: number;
  /** The server judged the request: asking again would get the same answer. */
  readonly serverAnswered: boolean;
  readonly timedOut: boolean;

  constructor(message: string, failure: GraphqlFailure = {}) {
    super(message);
    this.code = failure.code;
    this.extensions = failure.extensions;
    this.httpStatus = failure.httpStatus;
    this.serverAnswered = failure.serverAnswered ?? false;
    this.timedOut = failure.timedOut ?? false;
  }
}

/** Whether the cloud judged the call; otherwise nobody knows what became of it. */
export const serverAnswered = (error: unknown): error is GraphqlRequestError =>
  error instanceof GraphqlRequestError && error.serverAnswered;

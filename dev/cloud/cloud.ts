import {
  executeSync,
  getOperationAST,
  GraphQLError,
  parse,
  validate,
  type DocumentNode,
  type ExecutionArgs,
  type ExecutionResult,
} from 'graphql';
import { callerOf, type RequestHeaders } from './caller';
import { risingInstants, systemClock, type Clock } from './clock';
import type { CloudContext, CloudEvent } from './context';
import { noteTillInUse } from './devices/claims';
import { createEvents } from './events';
import { checkAccess, mutationFields, queryFields, subscriptionNeeds } from './root-fields';
import { cloudSchema as schema } from './schema/schema';
import { allOrNothing, createState, type CloudSnapshot } from './state';

export interface CloudRequest {
  headers: RequestHeaders;
  query: string;
  variables?: Record<string, unknown> | null;
}

/** The cloud itself, without a network: what a till may ask, answered at once out of what it knows. */
export function createCloud(snapshot: Partial<CloudSnapshot> = {}, clock: Clock = systemClock) {
  const state = createState(snapshot);
  const events = createEvents();
  const nextInstant = risingInstants(clock);
  const documentOf = rememberedDocuments();

  function contextOf({ headers }: CloudRequest, publish: CloudContext['publish']): CloudContext {
    const context = { ...callerOf(headers, state, clock.now()), state, clock, nextInstant, publish };
    noteTillInUse(context);
    return context;
  }

  function ask(document: DocumentNode, request: CloudRequest): ExecutionResult {
    const contextValue = contextOf(request, () => {
      throw new Error('A question changes nothing');
    });
    return judged(
      executeSync({ schema, document, variableValues: request.variables, rootValue: queryFields, contextValue }),
    );
  }

  function change(document: DocumentNode, request: CloudRequest): ExecutionResult {
    const news: Parameters<CloudContext['publish']>[] = [];
    const contextValue = contextOf(request, (...event) => void news.push(event));
    const variableValues = request.variables;
    const work = () => {
      const result = judged(executeSync({ schema, document, variableValues, rootValue: mutationFields, contextValue }));
      rememberAnswer(contextValue, result);
      return result;
    };
    const result = allOrNothing(state, work, ({ errors }) => !errors);
    if (!result.errors) for (const event of news) events.emit(...event);
    return result;
  }

  const subscriptionFields = Object.fromEntries(
    Object.entries(subscriptionNeeds).map(([event, needs]) => [
      event,
      (args: { locationId: string }, context: CloudContext) => {
        checkAccess(args, context, needs);
        return events.listen(event as CloudEvent, args.locationId);
      },
    ]),
  );

  return {
    state,
    clock,
    listen: events.listen,
    /** How many are being told of an event of a location. */
    listeners: events.listeners,

    execute(request: CloudRequest): ExecutionResult {
      const document = documentOf(request.query);
      if (!('kind' in document)) return { errors: document };
      const answer = getOperationAST(document)?.operation === 'mutation' ? change : ask;
      const answered = orRefusal(() => answer(document, request));
      return answered instanceof GraphQLError ? { errors: [answered] } : answered;
    },

    isSignedIn: (headers: RequestHeaders): boolean =>
      !(orRefusal(() => callerOf(headers, state, clock.now())) instanceof GraphQLError),

    /** What `subscribe` of graphql takes to tell the caller what happens from now on. */
    subscription(request: CloudRequest): ExecutionArgs | readonly GraphQLError[] {
      const document = documentOf(request.query);
      if (!('kind' in document)) return document;
      if (getOperationAST(document)?.operation !== 'subscription') return [new GraphQLError('Only subscriptions')];
      const contextValue = orRefusal(() => contextOf(request, () => {}));
      if (contextValue instanceof GraphQLError) return [contextValue];
      return { schema, document, variableValues: request.variables, rootValue: subscriptionFields, contextValue };
    },
  };
}

export type Cloud = ReturnType<typeof createCloud>;

function orRefusal<Result>(work: () => Result): GraphQLError | Result {
  try {
    return work();
  } catch (error) {
    if (error instanceof GraphQLError) return error;
    throw error;
  }
}

/** A refused command has changed nothing, so it leaves no memory and is judged anew when it comes again. */
function rememberAnswer({ state, commandId }: CloudContext, { data, errors }: ExecutionResult): void {
  if (!commandId || !data || errors || state.answeredCommands.get(commandId)) return;
  state.answeredCommands.put({ id: commandId, answers: data });
}

/** A refusal is an answer. Anything else that went wrong is this cloud's own fault and must not pass for one. */
function judged(result: ExecutionResult): ExecutionResult {
  const fault = result.errors?.find(({ originalError }) => originalError && !(originalError instanceof GraphQLError));
  if (fault) throw fault.originalError;
  return result;
}

/** A till sends the same few texts all day. */
function rememberedDocuments() {
  const known = new Map<string, DocumentNode | readonly GraphQLError[]>();
  return (query: string) => {
    let document = known.get(query);
    if (!document) {
      document = checkedDocument(query);
      known.set(query, document);
    }
    return document;
  };
}

function checkedDocument(query: string): DocumentNode | readonly GraphQLError[] {
  try {
    const document = parse(query);
    const errors = validate(schema, document);
    return errors.length > 0 ? errors : document;
  } catch (error) {
    return [error as GraphQLError];
  }
}

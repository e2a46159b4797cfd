import type { GraphqlCallOptions } from '../../../api/graphql-executor';

/**
 * For what is asked on the way of a command. The cloud repeats its answer to a command that it has seen: under the
 * command's id every try would get the first one's answer, such as an upload form that is used or has expired.
 */
export function withoutCommandId({ headers, ...options }: GraphqlCallOptions): GraphqlCallOptions {
  const { 'x-command-id': _, ...others } = headers ?? {};
  return { ...options, headers: others };
}

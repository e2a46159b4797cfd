import { GraphQLError } from 'graphql';

interface RefusalDetails {
  [fact: string]: unknown;
  /** Where the order stands, when that is why. */
  currentStatus?: string;
  details?: object;
  message?: string;
}

/** A judged "no", in the words the till decides by: the kind of the refusal and the rule that was broken. */
export function refusal(code: string, rule?: string, { message, ...more }: RefusalDetails = {}): GraphQLError {
  return new GraphQLError(message ?? rule ?? code, { extensions: { code, ...(rule && { rule }), ...more } });
}

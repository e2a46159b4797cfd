import { operationText } from '../../src/api/operation-text';
import type { OperationDocument } from '../../src/api/graphql-executor';
import type { RequestHeaders } from './caller';
import type { Cloud } from './cloud';
import { signToken } from './sign-in/jwt';

/** The headers of a call that a user has signed. */
export function signedBy(userId: string, now = Date.now()): RequestHeaders {
  const iat = Math.floor(now / 1000);
  return { authorization: `Bearer ${signToken({ sub: userId, token_use: 'id', iat, exp: iat + 3600 })}` };
}

/** Lets a user ask a cloud in this process: what the till sends, without the network between. */
export const askAs =
  (cloud: Cloud, userId: string) =>
  <Data, Variables extends object>(
    document: OperationDocument<Data, Variables>,
    variables?: Variables,
    headers: RequestHeaders = {},
  ) => {
    const { data, errors } = cloud.execute({
      headers: { ...signedBy(userId, cloud.clock.now()), ...headers },
      query: operationText(document),
      variables: variables as Record<string, unknown>,
    });
    return { data: data as Data | undefined, refusal: errors?.[0]?.extensions ?? errors?.[0]?.message };
  };

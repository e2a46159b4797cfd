import { isCloudUp, noteCloudLine } from '../../api/cloud-line';

/** One call to the cloud's user pool. A refusal is an error whose `name` is the pool's own code for it. */
export type UserPool = <Answer = object>(operation: string, parameters: object) => Promise<Answer>;

function failure(name: string, message: string, cause?: unknown): Error {
  return Object.assign(new Error(message, { cause }), { name });
}

/**
 * No call is repeated by itself: a renewal whose answer got lost may have used its refresh token up,
 * and the person who signs in decides about a second try.
 */
export function userPool(url: string, timeoutMs: number): UserPool {
  return async <Answer>(operation: string, parameters: object) => {
    const signal = AbortSignal.timeout(timeoutMs);
    let accepted: boolean;
    let answer: { __type?: string; message?: string };
    try {
      const response = await fetch(url, {
        method: 'POST',
        headers: {
          'content-type': 'application/x-amz-json-1.1',
          'x-amz-target': `AWSCognitoIdentityProviderService.${operation}`,
        },
        body: JSON.stringify(parameters),
        signal,
      });
      accepted = response.ok;
      answer = (await response.json()) as typeof answer;
    } catch (error) {
      // Without a token nothing else is asked, and nobody would hear that the line is back that was never seen to be down.
      if (isCloudUp() === null) noteCloudLine(false);
      // A page that isn't the pool's (a hotel's network, a proxy) is no answer either.
      throw failure(signal.aborted ? 'TimeoutError' : 'NetworkError', `${operation}: no answer`, error);
    }
    if (accepted) return answer as Answer;
    throw failure(answer.__type?.split('#').pop() || 'UnknownError', answer.message ?? operation);
  };
}

import { serverAnswered } from '../../../api/graphql-executor';
import { NETWORK_ERROR_TEXT } from '../../../sync/refusals/work-error-text';

/** Why the menu wasn't changed: in the cloud's own words, unless it never answered. */
export function editFailureText(error: unknown): string {
  // A save of several steps wraps what its last one met.
  const refusal = [error, error instanceof Error && error.cause].find(serverAnswered);
  return refusal ? refusal.message : NETWORK_ERROR_TEXT;
}

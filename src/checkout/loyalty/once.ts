import type { GraphqlCallOptions } from '../../api/graphql-executor';
import { newId } from '../../platform/random/new-id';

/**
 * For a call that takes or gives value. When a line breaks, browsers and phones send the same call again by themselves, and
 * nobody hears of it: by its id the cloud knows that it has done the work.
 */
export const once = (): GraphqlCallOptions => ({ headers: { 'x-command-id': newId() } });

import { executeGraphql } from '../../../api/execute-graphql';
import type { GraphqlCallOptions, OperationDocument } from '../../../api/graphql-executor';
import { activeAccount, sessionFor } from '../../../accounts/session/linked-accounts/till-accounts';
import { newId } from '../../../platform/random/new-id';
import type { UserId } from '../../../store/permissions/ids';

const atWork = () => activeAccount()?.userId ?? null;

let approval: { signer: UserId; givenTo: UserId | null } | null = null;

/** Who approved that the menu is changed, for whoever is at work now. */
export function setCatalogEditSigner(signer: UserId | null): void {
  approval = signer && { signer, givenTo: atWork() };
}

/** An approval isn't handed on: it ends with the turn of whoever it was given to. */
export function catalogEditSigner(): UserId | null {
  if (approval && approval.givenTo !== atWork()) approval = null;
  return approval?.signer ?? null;
}

export function catalogEditOptions(): GraphqlCallOptions {
  const signer = catalogEditSigner();
  const session = signer && sessionFor(signer);
  return session ? { auth: session } : {};
}

/**
 * Changes the menu in the cloud, in the name of whoever approved it. The till learns of it with its next catalogue.
 * When a line breaks, browsers and phones send a call again by themselves: by its id the cloud does the work once. Whoever
 * sends again what was never answered gives the id of the first time.
 */
export const editGraphql = <Data, Variables>(
  document: OperationDocument<Data, Variables>,
  variables: Variables,
  commandId = newId(),
): Promise<Data> =>
  executeGraphql(document, variables, { ...catalogEditOptions(), headers: { 'x-command-id': commandId } });

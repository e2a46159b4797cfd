/** What a sign-in session answers when it is asked for a valid id token. */
export type IdTokenResult =
  | { status: 'ok'; idToken: string }
  /** Nobody is signed in: only the person can help. */
  | { status: 'noSession' }
  /** The user pool refused the session, and its tokens are gone. */
  | { status: 'rejected' }
  /** The user pool couldn't be asked; the tokens stay, and a later attempt may succeed. */
  | { status: 'unavailable' };

/** The claims of a token. The signature isn't checked: the cloud does that, the till only reads what it was given. */
export function decodeJwtPayload(token: string): Record<string, unknown> {
  const payload = token.split('.')[1];
  if (!payload) throw new Error('Malformed JWT');
  const bytes = Uint8Array.from(atob(payload.replaceAll('-', '+').replaceAll('_', '/')), (c) => c.charCodeAt(0));
  return JSON.parse(new TextDecoder().decode(bytes)) as Record<string, unknown>;
}

import { hmac } from '@noble/hashes/hmac.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { utf8ToBytes } from '@noble/hashes/utils.js';
import { isRecord, nestsTooDeep, parseJson } from '../../../domain/json';
import { toBase64 } from '../../../platform/base64';
import { randomBytes } from '../../../platform/random/index';
import { secretBytesOf, type LanKey } from './lan-keys';
import { parseLanMessage, type LanMessage } from './lan-message';
import { openSignerToken, sealSignerToken } from './signer-token-seal';

/** One end of one connection: what it signs nobody can have made up, changed, or heard before. */
export interface LanChannel {
  readonly nonce: string;
  /** The line for the message. Throws for one that is out of place. */
  seal(message: LanMessage): string;
  /** Null for a line that isn't from the other end, or not its next. Whatever was sent, it doesn't throw. */
  open(line: string): LanMessage | null;
  /** Whether the house still has the keys that this end trusts. */
  isTrusted(keys: readonly LanKey[]): boolean;
}

type ChannelEnd = { openKeys: readonly LanKey[] } & ({ role: 'handheld'; sealKey: LanKey } | { role: 'mother' });

interface UsableKey {
  id: string;
  secret: Uint8Array;
}

const ENVELOPE_VERSION = 1;
/** Until it has answered what this end made up, anybody could be the other one, and repeat what was heard before. */
const MAX_UNPROVEN_CHARS = 64 * 1024;
const NONCE_BYTES = 16;
const DIRECTIONS = {
  handheld: { out: 'toMother', in: 'toHandheld' },
  mother: { out: 'toHandheld', in: 'toMother' },
} as const;

export function createLanChannel(end: ChannelEnd): LanChannel {
  const isHandheld = end.role === 'handheld';
  const direction = DIRECTIONS[end.role];
  const nonce = toBase64(randomBytes(NONCE_BYTES));
  const openKeys = new Map(end.openKeys.flatMap((key) => usable(key)).map((key) => [key.id, key]));
  /** The mother till answers with the key that the handheld has chosen. */
  let sealKey: UsableKey | null = null;
  if (isHandheld) {
    sealKey = usable(end.sealKey)[0] ?? null;
    if (!sealKey) throw new Error('lan: key secret is not 32 bytes');
  }
  let peerNonce: string | null = null;
  let nextSeq = 0;
  let lastSeq = -1;
  let isProven = false;

  const sessionWith = (peer: string) => (isHandheld ? `${nonce}.${peer}` : `${peer}.${nonce}`);

  function sessionFor(message: LanMessage): string {
    if (isHandheld && message.type === 'hello') {
      if (peerNonce !== null || message.nonce !== nonce) throw new Error('lan: hello out of place');
      return `${nonce}.`;
    }
    if (peerNonce === null) throw new Error('lan: no session yet');
    if (message.type === 'welcome' && message.nonce !== nonce) throw new Error('lan: welcome nonce');
    return sessionWith(peerNonce);
  }

  /** The other end's nonce, when the message belongs to this connection. */
  function peerOf(message: LanMessage, session: string): string | null {
    if (peerNonce !== null) return session === sessionWith(peerNonce) ? peerNonce : null;
    if (message.type !== (isHandheld ? 'welcome' : 'hello')) return null;
    const expected = isHandheld ? sessionWith(message.nonce) : `${message.nonce}.`;
    return session === expected ? message.nonce : null;
  }

  function read(line: string): LanMessage | null {
    if ((!isProven && line.length > MAX_UNPROVEN_CHARS) || nestsTooDeep(line)) return null;
    const envelope = parseJson(line);
    if (!isRecord(envelope)) return null;
    const { v, keyId, session, dir, seq, body, sig } = envelope;
    if (v !== ENVELOPE_VERSION || dir !== direction.in) return null;
    if (typeof keyId !== 'string' || typeof session !== 'string' || typeof sig !== 'string') return null;
    if (!Number.isSafeInteger(seq) || (seq as number) <= lastSeq) return null;
    const key = openKeys.get(keyId);
    if (!key || body === undefined) return null;
    const expected = signatureOf(key.secret, [v, keyId, session, dir, seq], JSON.stringify(body));
    if (!isSameText(sig, expected)) return null;
    const sealed = parseLanMessage(body);
    const message = sealed && withOpenToken(sealed, key.secret);
    const peer = message && peerOf(message, session);
    if (peer === null) return null;
    peerNonce = peer;
    isProven = session === sessionWith(peer);
    sealKey ??= key;
    lastSeq = seq as number;
    return message;
  }

  return {
    nonce,

    seal(message) {
      const session = sessionFor(message);
      if (sealKey === null) throw new Error('lan: no key yet');
      const { id: keyId, secret } = sealKey;
      const body = JSON.stringify(withSealedToken(message, secret));
      const envelope = { v: ENVELOPE_VERSION, keyId, session, dir: direction.out, seq: nextSeq++ };
      const sig = signatureOf(secret, Object.values(envelope), body);
      // A full list is long: its text serves the signature and the line.
      return `${JSON.stringify(envelope).slice(0, -1)},"body":${body},"sig":"${sig}"}`;
    },

    open(line) {
      try {
        return read(line);
      } catch {
        return null;
      }
    },

    isTrusted(keys) {
      const trusted = sealKey ? [sealKey] : [...openKeys.values()];
      return trusted.every(({ id, secret }) => keys.some((key) => key.id === id && key.secret === toBase64(secret)));
    },
  };
}

function usable(key: LanKey): UsableKey[] {
  const secret = secretBytesOf(key);
  return secret ? [{ id: key.id, secret }] : [];
}

const signatureOf = (secret: Uint8Array, envelope: readonly unknown[], body: string): string =>
  toBase64(hmac(sha256, secret, utf8ToBytes([...envelope, body].join('.'))));

/** Takes as long for a wrong first letter as for a wrong last one, so that nobody can guess letter by letter. */
function isSameText(given: string, expected: string): boolean {
  if (given.length !== expected.length) return false;
  let difference = 0;
  for (let i = 0; i < given.length; i++) difference |= given.charCodeAt(i) ^ expected.charCodeAt(i);
  return difference === 0;
}

function withSealedToken(message: LanMessage, secret: Uint8Array): LanMessage {
  if (message.type !== 'command' || message.cmd.signerToken === undefined) return message;
  const { cmd } = message;
  return { ...message, cmd: { ...cmd, signerToken: sealSignerToken(secret, cmd.id, cmd.signerToken!) } };
}

function withOpenToken(message: LanMessage, secret: Uint8Array): LanMessage | null {
  if (message.type !== 'command' || message.cmd.signerToken === undefined) return message;
  const { cmd } = message;
  const signerToken = openSignerToken(secret, cmd.id, cmd.signerToken!);
  return signerToken === null ? null : { ...message, cmd: { ...cmd, signerToken } };
}

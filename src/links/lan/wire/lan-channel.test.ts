import { createHmac, randomBytes } from 'node:crypto';
import { beforeEach, expect, it } from 'vitest';
import type { ForwardedCommand } from '../../../sync/send/handheld/forwarded-command';
import { createLanChannel, type LanChannel } from './lan-channel';
import type { LanMessage } from './lan-message';

const newKey = (id: string, bytes = 32) => ({ id, secret: randomBytes(bytes).toString('base64') });
const KEYS = [newKey('short', 31), newKey('old'), newKey('new')];
const COMMAND: ForwardedCommand = {
  id: 'c1',
  kind: 'setOrderNote',
  orderId: 'o1',
  variables: { note: 'È “pronto”\n' },
  occurredAt: '2026-12-24T19:00:00.000Z',
  actorUserId: 'luca',
  signerToken: 'eyJ.approved.by',
};

let handheld: LanChannel;
let mother: LanChannel;

const helloOf = ({ nonce }: LanChannel): LanMessage => ({
  type: 'hello',
  protocol: 1,
  locationId: 'porto',
  motherTerminalId: 'cassa',
  nonce,
});
const welcomeOf = ({ nonce }: LanChannel): LanMessage => ({ type: 'welcome', protocol: 1, accepting: true, nonce });

beforeEach(() => {
  handheld = createLanChannel({ role: 'handheld', sealKey: KEYS[1]!, openKeys: KEYS });
  mother = createLanChannel({ role: 'mother', openKeys: KEYS });
});

function shakeHands(): void {
  mother.open(handheld.seal(helloOf(handheld)));
  handheld.open(mother.seal(welcomeOf(mother)));
}

it('says on the wire what the other devices of the house understand', () => {
  const hello = { type: 'hello', protocol: 1, locationId: 'porto', motherTerminalId: 'cassa', nonce: handheld.nonce };
  const signed = `1.old.${handheld.nonce}..toMother.0.${JSON.stringify(hello)}`;
  const sig = createHmac('sha256', Buffer.from(KEYS[1]!.secret, 'base64')).update(signed).digest('base64');
  const envelope = { v: 1, keyId: 'old', session: `${handheld.nonce}.`, dir: 'toMother', seq: 0, body: hello, sig };
  expect(handheld.seal(helloOf(handheld))).toBe(JSON.stringify(envelope));
});

it('brings an approval across that nobody on the way can read', () => {
  shakeHands();
  const line = handheld.seal({ type: 'command', cmd: COMMAND });
  expect(line).not.toContain('approved');
  expect(mother.open(line)).toEqual({ type: 'command', cmd: COMMAND });
});

const resigned = (line: string, change: (body: { cmd: ForwardedCommand }) => void): string => {
  const { sig: _sig, body, ...envelope } = JSON.parse(line);
  change(body);
  const text = [...Object.values(envelope), JSON.stringify(body)].join('.');
  const sig = createHmac('sha256', Buffer.from(KEYS[1]!.secret, 'base64')).update(text).digest('base64');
  return JSON.stringify({ ...envelope, body, sig });
};

it.each<[what: string, change: (line: string) => string | string[]]>([
  ['that comes twice', (line) => [line, line]],
  ['that was changed on the way', (line) => line.replace('luca', 'rosa')],
  ['that speaks for the mother till', (line) => line.replace('toMother', 'toHandheld')],
  ['with the approval of another command', (line) => resigned(line, ({ cmd }) => (cmd.id = 'c2'))],
  ['that is no command', (line) => resigned(line, ({ cmd }) => (cmd.orderId = 7 as never))],
  ['that is nothing', () => 'null'],
  [
    'that nests without end',
    (line) => line.replace('"note"', `"deep":${'['.repeat(20_000)}${']'.repeat(20_000)},"note"`),
  ],
])('hears no line %s', (_what, change) => {
  shakeHands();
  const lines = [change(handheld.seal({ type: 'command', cmd: COMMAND }))].flat();
  expect(lines.map((line) => mother.open(line)).at(-1)).toBeNull();
});

it('hears nobody from another house, and no answer to another hello', () => {
  const stranger = createLanChannel({ role: 'handheld', sealKey: newKey('old'), openKeys: KEYS });
  expect(mother.open(stranger.seal(helloOf(stranger)))).toBeNull();
  const other = createLanChannel({ role: 'handheld', sealKey: KEYS[2]!, openKeys: KEYS });
  mother.open(other.seal(helloOf(other)));
  expect(handheld.open(mother.seal(welcomeOf(mother)))).toBeNull();
  expect(() => createLanChannel({ role: 'handheld', sealKey: KEYS[0]!, openKeys: KEYS })).toThrow('32 bytes');
});

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { DiskError } from '../../../store/db/disk-error';
import type { TillSession } from '../../../store/session/till-session';
import { NO_TROUBLES, troubleBoard } from '../../troubles/trouble-board';
import { createLanChannel, type LanChannel } from '../wire/lan-channel';
import type { LanMessage, MessageOf } from '../wire/lan-message';
import type { LanSocket } from '../wire/lan-socket';
import { receivePeer, type Peer } from './peer';

const KEY = { id: 'key', secret: btoa('k'.repeat(32)) };
const SESSION: TillSession = { locationId: 'porto', terminalId: 'cassa', menuId: 'menu' };

let session: TillSession | null;
let handheld: LanChannel;
let heard: LanMessage[];
let isClosed: boolean;
let tell: (text: string) => void;
let peer: Peer;

beforeEach(() => {
  vi.useFakeTimers();
  session = SESSION;
  heard = [];
  isClosed = false;
  handheld = createLanChannel({ role: 'handheld', sealKey: KEY, openKeys: [KEY] });
  const socket: LanSocket = {
    write: (line) => void heard.push(handheld.open(line)!),
    onData: (listener) => void (tell = (text) => listener(new TextEncoder().encode(`${text}\n`))),
    onClose() {},
    close: () => void (isClosed = true),
  };
  peer = receivePeer(socket, [KEY], {
    session: () => session,
    news: () => '7',
    standstill: () => null,
    linked() {},
    command({ id }) {
      if (id === 'broken') throw new DiskError('database or disk is full');
      return { outcome: { result: 'accepted' }, print: { sheets: 0, notice: 'Manca la carta' } };
    },
    adopt() {},
    gone() {},
  });
});
afterEach(() => vi.useRealTimers());

const say = (message: LanMessage) => tell(handheld.seal(message));
const hello = (changes: object = {}) =>
  say({
    type: 'hello',
    protocol: 1,
    locationId: 'porto',
    motherTerminalId: 'cassa',
    nonce: handheld.nonce,
    ...changes,
  });
const COMMAND = {
  type: 'command',
  cmd: { id: 'c', kind: 'cancelOrder', orderId: 'o', variables: {}, occurredAt: '', actorUserId: 'luca' },
} as const;

it.each<[why: string | undefined, changes: object, at: TillSession | null]>([
  [undefined, {}, SESSION],
  ['other_terminal', { motherTerminalId: 'bar' }, SESSION],
  ['other_terminal', { locationId: 'boccadasse' }, SESSION],
  ['no_till_session', {}, null],
  ['protocol', { protocol: 2 }, null],
])('welcomes a handheld that works for this till, or says why not (%s)', (reason, changes, at) => {
  session = at;
  hello(changes);
  expect(heard).toMatchObject([{ type: 'welcome', accepting: reason === undefined }]);
  expect((heard[0] as MessageOf<'welcome'>).reason).toBe(reason);
  say(COMMAND);
  say({ type: 'ping' });
  const ack = { type: 'ack', commandId: 'c', outcome: { result: 'accepted' }, notice: 'Manca la carta' };
  expect(heard.slice(1)).toEqual(reason === undefined ? [ack, { type: 'pong', news: '7' }] : [{ type: 'pong' }]);
});

it.each<[when: string, happens: () => void]>([
  ['says nothing', () => vi.advanceTimersByTime(5000)],
  ['says something else', () => tell('GET / HTTP/1.1')],
  ['falls silent', () => (hello(), say({ type: 'ping' }), vi.advanceTimersByTime(20_000))],
  [
    'says what this till can’t do',
    () => {
      vi.spyOn(console, 'error').mockReturnValue();
      hello();
      say({ type: 'command', cmd: { ...COMMAND.cmd, id: 'broken' } });
    },
  ],
  ['begins again', () => (hello(), tell(handheld.seal({ type: 'ping' }).replace('ping', 'hello')))],
  ['comes when nobody works here any more', () => (hello(), (session = null), say({ type: 'ping' }))],
])('hangs up on a handheld that %s', (_when, happens) => {
  happens();
  expect([isClosed, peer.isHeld()]).toEqual([true, false]);
});

it('tells no more of a trouble that somebody at a handheld has seen to', () => {
  const trouble = {
    kind: 'refused',
    orderId: null,
    guest: 'Tavolo 4',
    amountCents: null,
    what: null,
    why: null,
  } as const;
  troubleBoard().patch({ known: ['seen', 'left'].map((id) => ({ ...trouble, id, concerns: null })) });
  hello();
  say({ type: 'ping', seen: ['seen'] });
  expect(heard.at(-1)).toMatchObject({ type: 'pong', troubles: [{ id: 'left' }] });
  troubleBoard().set(NO_TROUBLES);
});

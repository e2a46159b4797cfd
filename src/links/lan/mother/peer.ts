import { messageOf } from '../../../domain/message-of';
import { log } from '../../../platform/log';
import type { TillSession } from '../../../store/session/till-session';
import type { ForwardedCommand } from '../../../sync/send/handheld/forwarded-command';
import type { OrderSnapshot } from '../../../sync/snapshots/order-snapshot';
import type { TillStandstill } from '../../hub-presence';
import { ifAny, noteSeen, troublesForHandhelds } from '../../troubles/trouble-board';
import { createLanChannel } from '../wire/lan-channel';
import type { LanKey } from '../wire/lan-keys';
import { LAN_PROTOCOL_VERSION, type LanMessage, type MessageOf, type WelcomeRefusal } from '../wire/lan-message';
import type { LanSocket } from '../wire/lan-socket';
import { createLineReader } from '../wire/line-reader';
import type { AppliedCommand } from './adoption/apply-forwarded-command';

const HELLO_TIMEOUT_MS = 5000;
const IDLE_TIMEOUT_MS = 20_000;

/** A handheld, or whoever else has called. */
export interface Peer {
  /** Until the connection is over. */
  isHeld(): boolean;
  /** It has said something since it was welcomed. */
  isLinked(): boolean;
  isTrusted(keys: readonly LanKey[]): boolean;
  send(message: LanMessage): void;
  drop(): void;
}

export interface PeerHost {
  session(): TillSession | null;
  /** How much this till has learned from the cloud. */
  news(): string;
  /** Why nothing prints for the handhelds. */
  standstill(): TillStandstill | null;
  linked(peer: Peer): void;
  command(command: ForwardedCommand, session: TillSession): AppliedCommand;
  adopt(snapshot: OrderSnapshot, session: TillSession): void;
  gone(peer: Peer): void;
}

export function receivePeer(socket: LanSocket, openKeys: readonly LanKey[], host: PeerHost): Peer {
  const channel = createLanChannel({ role: 'mother', openKeys });
  let phase: 'new' | 'refused' | 'welcomed' | 'linked' | 'gone' = 'new';
  let timer = setTimeout(drop, HELLO_TIMEOUT_MS);

  const peer: Peer = {
    isHeld: () => phase !== 'gone',
    isLinked: () => phase === 'linked',
    isTrusted: channel.isTrusted,
    send(message) {
      if (phase === 'gone') return;
      try {
        socket.write(`${channel.seal(message)}\n`);
      } catch (error) {
        log.warn('madre: invio al palmare non riuscito', { error: messageOf(error) });
        drop();
      }
    },
    drop,
  };

  function drop(): void {
    if (phase === 'gone') return;
    phase = 'gone';
    clearTimeout(timer);
    socket.close();
    host.gone(peer);
  }

  /** Whatever it says can cost it its connection, and nobody anything else. It comes back, and asks again. */
  function hear(line: string): void {
    try {
      take(line);
    } catch (error) {
      log.error('madre: messaggio di un palmare non trattato', error);
      drop();
    }
  }

  function take(line: string): void {
    // Several lines may come at once, and the first may have ended it.
    if (phase === 'gone') return;
    const message = channel.open(line);
    if (!message) return drop();
    clearTimeout(timer);
    timer = setTimeout(drop, IDLE_TIMEOUT_MS);
    if (message.type === 'hello') return phase === 'new' ? welcome(message) : drop();
    if (phase === 'refused') {
      if (message.type === 'ping') peer.send({ type: 'pong' });
      return;
    }
    const session = host.session();
    if (!session) return drop();
    if (phase === 'welcomed') {
      phase = 'linked';
      host.linked(peer);
    }
    answer(message, session);
  }

  function welcome(hello: MessageOf<'hello'>): void {
    const reason = refusalOf(hello, host.session());
    phase = reason ? 'refused' : 'welcomed';
    const { nonce } = channel;
    const accepting = reason === null;
    peer.send({ type: 'welcome', protocol: LAN_PROTOCOL_VERSION, accepting, nonce, ...(reason && { reason }) });
  }

  function answer(message: LanMessage, session: TillSession): void {
    if (message.type === 'ping') {
      noteSeen(message.seen ?? []);
      const standstill = host.standstill();
      const troubles = ifAny('troubles', troublesForHandhelds());
      return peer.send({ type: 'pong', news: host.news(), ...(standstill && { standstill }), ...troubles });
    }
    if (message.type === 'adoptOrder') return host.adopt(message.snapshot, session);
    if (message.type !== 'command') return;
    const { outcome, print } = host.command(message.cmd, session);
    const notice = print.notice === null ? {} : { notice: print.notice };
    const printed = print.sheets > 0 && { printed: true };
    peer.send({ type: 'ack', commandId: message.cmd.id, outcome, ...notice, ...printed });
  }

  socket.onClose(drop);
  socket.onData(createLineReader({ line: hear, tooLong: drop }));
  return peer;
}

function refusalOf(
  { protocol, motherTerminalId, locationId }: MessageOf<'hello'>,
  session: TillSession | null,
): WelcomeRefusal | null {
  if (protocol !== LAN_PROTOCOL_VERSION) return 'protocol';
  if (!session) return 'no_till_session';
  const isMine = motherTerminalId === session.terminalId && locationId === session.locationId;
  return isMine ? null : 'other_terminal';
}

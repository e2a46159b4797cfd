import { messageOf } from '../../../domain/message-of';
import type { LanPlace } from '../../../platform/discovery/discovery';
import { log } from '../../../platform/log';
import { steadyNow } from '../../../platform/steady-clock';
import type { TillSession } from '../../../store/session/till-session';
import { createLanChannel, type LanChannel } from '../wire/lan-channel';
import { usableLanKeys, type LanKey } from '../wire/lan-keys';
import { LAN_PROTOCOL_VERSION, type LanMessage } from '../wire/lan-message';
import type { ConnectLan, LanSocket } from '../wire/lan-socket';
import { createLineReader } from '../wire/line-reader';

const WELCOME_TIMEOUT_MS = 5000;
/** A mother till of another version may say a few things that this handheld doesn't understand. */
const MAX_UNREAD_LINES = 100;

/** A mother till that has welcomed this handheld. */
export interface MotherConnection {
  /** False when it couldn't be written. */
  send(message: LanMessage): boolean;
  /** How long nothing has come. */
  silentMs(): number;
  isClosed(): boolean;
  isTrusted: LanChannel['isTrusted'];
  close(): void;
}

interface HandshakeDeps {
  session: TillSession;
  keys(): LanKey[];
  connect: ConnectLan;
  hear(message: LanMessage, from: MotherConnection): void;
  lost(connection: MotherConnection, reason: string): void;
}

/** Null when nobody there is the mother till. */
export async function shakeHands(deps: HandshakeDeps, place: LanPlace): Promise<MotherConnection | 'refused' | null> {
  const openKeys = usableLanKeys(deps.keys());
  const [sealKey] = openKeys;
  if (!sealKey) return null;
  let socket: LanSocket;
  try {
    socket = await deps.connect(place.address, place.port);
  } catch (error) {
    log.debug('lan: la cassa madre non risponde', place.address, messageOf(error));
    return null;
  }

  const channel = createLanChannel({ role: 'handheld', sealKey, openKeys });
  let heardAt = steadyNow();
  let isClosed = false;
  const connection: MotherConnection = {
    send(message) {
      try {
        socket.write(`${channel.seal(message)}\n`);
        return true;
      } catch {
        return false;
      }
    },
    silentMs: () => steadyNow() - heardAt,
    isClosed: () => isClosed,
    isTrusted: channel.isTrusted,
    close() {
      isClosed = true;
      socket.close();
    },
  };

  return new Promise((resolve) => {
    let isSettled = false;
    function settle(result: MotherConnection | 'refused' | null): void {
      if (isSettled) return;
      isSettled = true;
      clearTimeout(limit);
      if (result !== connection) connection.close();
      resolve(result);
    }
    const limit = setTimeout(settle, WELCOME_TIMEOUT_MS, null);

    let unread = 0;
    function ignore(): void {
      // Her first line is one that opens.
      if (!isSettled) settle(null);
      else if (++unread > MAX_UNREAD_LINES) deps.lost(connection, 'unreadable');
    }

    function hear(line: string): void {
      if (isClosed) return;
      const message = channel.open(line);
      if (!message) return ignore();
      heardAt = steadyNow();
      if (isSettled) return deps.hear(message, connection);
      if (message.type !== 'welcome') return;
      if (!message.accepting) {
        log.info('lan: la cassa madre non accoglie palmari', message.reason ?? '');
        return settle('refused');
      }
      settle(connection);
      // She sends her orders when she has heard that the welcome has arrived.
      if (!connection.send({ type: 'ping' })) deps.lost(connection, 'write failed');
    }

    socket.onClose(() => (isSettled ? deps.lost(connection, 'socket closed') : settle(null)));
    socket.onData(
      createLineReader({
        line: hear,
        tooLong: () => log.warn('lan: riga troppo lunga dalla cassa madre, scartata'),
      }),
    );
    const { locationId, terminalId: motherTerminalId } = deps.session;
    const { nonce } = channel;
    const hello = { type: 'hello', protocol: LAN_PROTOCOL_VERSION, locationId, motherTerminalId, nonce } as const;
    if (!connection.send(hello)) settle(null);
  });
}

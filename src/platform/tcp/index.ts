import TcpSockets from 'react-native-tcp-socket';
import type { CallerEvents, ListenTcp, OpenTcp, TcpSocket } from './tcp';

type NativeSocket = ReturnType<typeof TcpSockets.createConnection>;

export const openTcp: OpenTcp = ({ host, port, connectTimeoutMs, selfSigned }, on) => {
  const connect = selfSigned ? TcpSockets.connectTLS : TcpSockets.createConnection;
  const options = { host, port, connectTimeout: connectTimeoutMs, rejectUnauthorized: !selfSigned };
  const native = connect(options, () => {
    // Whoever gave up in the meantime has already said that nothing was sent.
    if (native.destroyed) return;
    native.setNoDelay();
    on.connected(socket);
  });
  hear(native, on);
  const socket = socketOn(native);
  return socket;
};

/** Its close event comes before the native side, on a thread of its own, has freed the port. */
const FREEING_MS = 500;

export const listenTcp: ListenTcp = (port, on) => {
  const server = TcpSockets.createServer({ noDelay: true }, (native) => hear(native, on.accepted(socketOn(native))));
  const opened = new Promise<boolean>((resolve) => {
    server.on('listening', () => {
      resolve(true);
      on.listening?.(server.address()?.port ?? port);
    });
    server.on('error', (error) => {
      resolve(false);
      on.failed(asError(error));
    });
  });
  server.listen({ port, host: '0.0.0.0', reuseAddress: true });
  return {
    async close() {
      // One that is closed before it listens goes on listening.
      if (!(await opened)) return;
      server.close();
      await new Promise((freed) => setTimeout(freed, FREEING_MS));
    },
  };
};

const socketOn = (native: NativeSocket): TcpSocket => ({
  write: (bytes, written) => void native.write(bytes, undefined, (error) => written(error ?? null)),
  end: () => void native.end(),
  destroy: () => void native.destroy(),
});

function hear(native: NativeSocket, on: CallerEvents): void {
  native.on('data', (bytes) => on.received?.(bytes as Uint8Array));
  native.on('error', (error) => on.failed(asError(error)));
  native.on('close', () => on.closed());
}

/** The native side hands over the bare message. */
const asError = (error: unknown): Error => (error instanceof Error ? error : new Error(String(error)));

import { connect, createServer, Socket, type AddressInfo } from 'node:net';
import { connect as connectTls } from 'node:tls';
import type { CallerEvents, ListenTcp, OpenTcp, TcpSocket, TcpTarget } from './tcp';

export const openTcp: OpenTcp = (target, on) => {
  const { host, port, connectTimeoutMs, selfSigned } = target;
  const native = connectTo(target);
  const limit = setTimeout(
    () => native.destroy(new Error(`nessuna connessione con ${host}:${port} entro ${connectTimeoutMs} ms`)),
    connectTimeoutMs,
  );
  const socket = socketOn(native);
  native.on(selfSigned ? 'secureConnect' : 'connect', () => {
    clearTimeout(limit);
    on.connected(socket);
  });
  native.on('close', () => clearTimeout(limit));
  hear(native, on);
  return socket;
};

function connectTo({ host, port, selfSigned }: TcpTarget): Socket {
  try {
    return selfSigned ? connectTls({ host, port, rejectUnauthorized: false }) : connect({ host, port });
  } catch (error) {
    // A port that can't exist.
    return new Socket().destroy(error as Error);
  }
}

/** Only this machine is served: a till on a desk is nobody's business in the street. */
export const listenTcp: ListenTcp = (port, on) => {
  const server = createServer({ noDelay: true }, (native) => hear(native, on.accepted(socketOn(native))));
  server.on('error', (error) => on.failed(error));
  server.listen({ host: '127.0.0.1', port }, () => on.listening?.((server.address() as AddressInfo).port));
  // Node waits for everybody to hang up, but the port is free at once.
  return { close: async () => void server.close() };
};

const socketOn = (native: Socket): TcpSocket => ({
  write: (bytes, written) => void native.write(bytes, (error) => written(error ?? null)),
  end: () => void native.end(),
  destroy: () => void native.destroy(),
});

function hear(native: Socket, on: CallerEvents): void {
  // A socket that nobody reads never closes.
  native.on('data', (bytes) => on.received?.(bytes));
  native.on('error', (error) => on.failed(error));
  native.on('close', () => on.closed());
}

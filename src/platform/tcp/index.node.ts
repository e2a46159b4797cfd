import { connect, createServer, Socket, type AddressInfo } from 'node:net';
import { connect as connectTls, TLSSocket } from 'node:tls';
import type { CallerEvents, ListenTcp, OpenTcp, TcpSocket, TcpTarget } from './tcp';

export const openTcp: OpenTcp = (target, on) => {
  const { host, port, connectTimeoutMs, certificate } = target;
  const native = connectTo(target);
  const limit = setTimeout(
    () => native.destroy(new Error(`nessuna connessione con ${host}:${port} entro ${connectTimeoutMs} ms`)),
    connectTimeoutMs,
  );
  const socket = socketOn(native);
  native.on(native instanceof TLSSocket ? 'secureConnect' : 'connect', () => {
    clearTimeout(limit);
    const shown = native instanceof TLSSocket ? fingerprintOf(native) : certificate;
    if (shown === certificate) return on.connected(socket);
    on.stranger?.(shown!);
    native.destroy(new Error(`${host}:${port} ha un certificato sconosciuto`));
  });
  native.on('close', () => clearTimeout(limit));
  hear(native, on);
  return socket;
};

const fingerprintOf = (native: TLSSocket) =>
  native.getPeerCertificate().fingerprint256.replaceAll(':', '').toLowerCase();

function connectTo({ host, port, certificate }: TcpTarget): Socket {
  try {
    // Nobody else could vouch for it: it is known by its certificate alone.
    return certificate === undefined ? connect({ host, port }) : connectTls({ host, port, rejectUnauthorized: false });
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

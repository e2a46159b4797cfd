import { Socket } from 'node:net';
import type { OpenTcp, TcpSocket } from './tcp';

export const openTcp: OpenTcp = ({ host, port, connectTimeoutMs }, on) => {
  const native = new Socket();
  const limit = setTimeout(
    () => native.destroy(new Error(`nessuna connessione con ${host}:${port} entro ${connectTimeoutMs} ms`)),
    connectTimeoutMs,
  );
  const socket: TcpSocket = {
    write: (bytes, written) => void native.write(bytes, (error) => written(error ?? null)),
    end: () => void native.end(),
    destroy: () => void native.destroy(),
  };
  native.on('connect', () => {
    clearTimeout(limit);
    on.connected(socket);
  });
  // A socket that nobody reads never closes.
  native.on('data', (bytes) => on.received?.(bytes));
  native.on('error', (error) => on.failed(error));
  native.on('close', () => {
    clearTimeout(limit);
    on.closed();
  });
  try {
    native.connect({ host, port });
  } catch (error) {
    // A port that can't exist.
    native.destroy(error as Error);
  }
  return socket;
};

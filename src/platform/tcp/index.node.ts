import { Socket } from 'node:net';
import type { OpenTcp } from './tcp';

export const openTcp: OpenTcp = ({ host, port, connectTimeoutMs }, on) => {
  const socket = new Socket();
  const limit = setTimeout(
    () => socket.destroy(new Error(`nessuna connessione con ${host}:${port} entro ${connectTimeoutMs} ms`)),
    connectTimeoutMs,
  );
  socket.on('connect', () => {
    clearTimeout(limit);
    on.connected();
  });
  // A socket that nobody reads never closes.
  socket.on('data', (bytes) => on.received?.(bytes));
  socket.on('error', (error) => on.failed(error));
  socket.on('close', () => {
    clearTimeout(limit);
    on.closed();
  });
  try {
    socket.connect({ host, port });
  } catch (error) {
    // A port that can't exist.
    socket.destroy(error as Error);
  }
  return {
    write: (bytes, written) => void socket.write(bytes, (error) => written(error ?? null)),
    end: () => void socket.end(),
    destroy: () => void socket.destroy(),
  };
};

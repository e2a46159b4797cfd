import TcpSockets from 'react-native-tcp-socket';
import type { OpenTcp } from './tcp';

export const openTcp: OpenTcp = ({ host, port, connectTimeoutMs }, on) => {
  const socket = TcpSockets.createConnection({ host, port, connectTimeout: connectTimeoutMs }, () => on.connected());
  socket.on('data', (bytes) => on.received?.(bytes as Uint8Array));
  // The native side hands over the bare message.
  socket.on('error', (error) => on.failed(error instanceof Error ? error : new Error(String(error))));
  socket.on('close', () => on.closed());
  return {
    write: (bytes, written) => void socket.write(bytes, undefined, (error) => written(error ?? null)),
    end: () => void socket.end(),
    destroy: () => void socket.destroy(),
  };
};

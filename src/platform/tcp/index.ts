import TcpSockets from 'react-native-tcp-socket';
import type { OpenTcp, TcpSocket } from './tcp';

export const openTcp: OpenTcp = ({ host, port, connectTimeoutMs }, on) => {
  const native = TcpSockets.createConnection({ host, port, connectTimeout: connectTimeoutMs }, () => {
    // Whoever gave up in the meantime has already said that nothing was sent.
    if (!native.destroyed) on.connected(socket);
  });
  native.on('data', (bytes) => on.received?.(bytes as Uint8Array));
  // The native side hands over the bare message.
  native.on('error', (error) => on.failed(error instanceof Error ? error : new Error(String(error))));
  native.on('close', () => on.closed());
  const socket: TcpSocket = {
    write: (bytes, written) => void native.write(bytes, undefined, (error) => written(error ?? null)),
    end: () => void native.end(),
    destroy: () => void native.destroy(),
  };
  return socket;
};

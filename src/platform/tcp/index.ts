import { nativeSockets, openSocket } from './native-sockets';
import type { OpenTcp } from './tcp';

export { listenTcp } from './native-sockets';

export const openTcp: OpenTcp = ({ host, port, connectTimeoutMs, certificate }, on) =>
  openSocket(on, (id) =>
    certificate === undefined
      ? nativeSockets.connect(id, host, port, connectTimeoutMs)
      : nativeSockets.connectSelfSigned(id, host, port, connectTimeoutMs, certificate ?? ''),
  );

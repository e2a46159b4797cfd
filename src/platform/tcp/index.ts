import { nativeSockets, openSocket } from './native-sockets';
import type { OpenTcp } from './tcp';

export { listenTcp } from './native-sockets';

export const openTcp: OpenTcp = ({ host, port, connectTimeoutMs, selfSigned = false }, on) =>
  openSocket(on, (id) => nativeSockets.connect(id, host, port, connectTimeoutMs, selfSigned));

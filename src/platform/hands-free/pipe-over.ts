import type { TcpEvents, TcpSocket } from '../tcp/tcp';
import type { HandsFree } from './hands-free';

/** To a phone through whatever leads to it. */
export const pipeOver =
  (open: (address: string, on: TcpEvents) => TcpSocket): HandsFree['openPipe'] =>
  (address, { received, closed }) =>
    new Promise((resolve, reject) => {
      let tellClosed = () => {};
      const isClosed = new Promise<void>((over) => void (tellClosed = over));
      open(address, {
        connected: (socket) =>
          resolve({
            write: (bytes) => socket.write(bytes, () => {}),
            close() {
              socket.destroy();
              return isClosed;
            },
          }),
        received,
        failed: reject,
        closed() {
          tellClosed();
          reject(new Error(`${address} ha chiuso`));
          closed();
        },
      });
    });

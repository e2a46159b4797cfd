import type { OpenTcp } from '../tcp/tcp';
import type { HandsFree } from './hands-free';

/** Where the till's own address tells a page which phones lie on the desk. */
export const PHONES_PATH = '/devices/phones';

const CONNECT_TIMEOUT_MS = 5000;

/** To a phone on the desk: "127.0.0.1:5100" stands for its Bluetooth address. */
export const pipeOverTcp =
  (openTcp: OpenTcp): HandsFree['openPipe'] =>
  (address, { received, closed }) =>
    new Promise((resolve, reject) => {
      const [host = '', port] = address.split(':');
      openTcp(
        { host, port: Number(port), connectTimeoutMs: CONNECT_TIMEOUT_MS },
        {
          connected: (socket) =>
            resolve({
              write: (bytes) => socket.write(bytes, () => {}),
              close: async () => socket.destroy(),
            }),
          received,
          failed: reject,
          closed() {
            reject(new Error(`${address} ha chiuso`));
            closed();
          },
        },
      );
    });

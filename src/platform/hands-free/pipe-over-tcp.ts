import type { OpenTcp } from '../tcp/tcp';
import { pipeOver } from './pipe-over';

/** Where the till's own address tells a page which phones lie on the desk. */
export const PHONES_PATH = '/devices/phones';

const CONNECT_TIMEOUT_MS = 5000;

/** To a phone on the desk: "127.0.0.1:5100" stands for its Bluetooth address. */
export const pipeOverTcp = (openTcp: OpenTcp) =>
  pipeOver((address, on) => {
    const [host = '', port] = address.split(':');
    return openTcp({ host, port: Number(port), connectTimeoutMs: CONNECT_TIMEOUT_MS }, on);
  });

import { connect, type Socket } from 'node:net';
import type { CustomSerial } from '../../../src/platform/custom-serial/custom-serial';

interface Options {
  /** The TCP port behind each serial port that the till has. */
  ports: Record<string, number>;
  /** Nobody waits longer, however patient: what doesn't answer here never will. */
  patienceMs?: number;
}

/** The serial ports of a till, with sockets in place of the lines. */
export function createSerialPort({ ports, patienceMs = Infinity }: Options) {
  const opened: string[] = [];
  let socket: Socket | null = null;
  let received: number[] = [];
  let heard = () => {};

  const port: CustomSerial = {
    async open(path) {
      opened.push(path);
      const tcpPort = ports[path];
      if (tcpPort === undefined) throw new Error(`ENOENT ${path}`);
      received = [];
      const line = connect(tcpPort, '127.0.0.1');
      await new Promise<void>((done, fail) => void line.once('connect', done).once('error', fail));
      // Small groups of bytes in turn, which a socket would otherwise hold back.
      line.setNoDelay().on('error', () => line.destroy());
      line.on('data', (bytes) => {
        received.push(...bytes);
        heard();
      });
      socket = line;
    },
    async write(bytes) {
      if (!socket?.writable) throw new Error('EIO');
      socket.write(Uint8Array.from(bytes));
    },
    async read(timeoutMs) {
      if (received.length === 0 && timeoutMs > 0) {
        await new Promise<void>((done) => {
          const limit = setTimeout(done, Math.min(timeoutMs, patienceMs));
          heard = () => {
            clearTimeout(limit);
            done();
          };
        });
      }
      return received.splice(0);
    },
    async close() {
      socket?.destroy();
      socket = null;
    },
  };
  return { port, opened };
}

import { customSerial } from '../../../src/platform/custom-serial/index';
import type { CustomSerial } from '../../../src/platform/custom-serial/custom-serial';
import { startSerialLine } from './serial-line';

/** Stands in for the stand-in: the till's own module, at real ports. */
export function createSerialPort({
  ports,
  patienceMs = Infinity,
}: {
  ports: Record<string, number>;
  patienceMs?: number;
}) {
  const opened: string[] = [];
  let line: Awaited<ReturnType<typeof startSerialLine>> | null = null;
  const hangUp = () => {
    line?.stop();
    line = null;
  };

  const port: CustomSerial = {
    async open(path, baud) {
      opened.push(path);
      hangUp();
      const tcpPort = ports[path];
      if (tcpPort !== undefined) line = await startSerialLine(tcpPort);
      await customSerial!.open(line?.path ?? path, baud);
    },
    write: (bytes) => customSerial!.write(bytes),
    read: (timeoutMs) => customSerial!.read(Math.min(timeoutMs, patienceMs)),
    async close() {
      await customSerial!.close();
      hangUp();
    },
  };
  return { port, opened };
}

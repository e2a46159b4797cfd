import type { CustomSerial } from '../../platform/custom-serial/custom-serial';
import { customSerial } from '../../platform/custom-serial/index';
import type { SerialLink } from './serial-link';

const noPort = async () => {
  throw new Error('unsupported_connection');
};

const UNAVAILABLE: SerialLink = {
  open: noPort,
  write: noPort,
  read: async () => new Uint8Array(0),
  close: async () => {},
};

export const createSerialLink = (port: CustomSerial | null = customSerial): SerialLink =>
  port === null
    ? { ...UNAVAILABLE }
    : {
        open: (path, baud) => port.open(path, baud),
        write: (bytes) => port.write([...bytes]),
        read: async (timeoutMs) => Uint8Array.from(await port.read(timeoutMs)),
        close: () => port.close(),
      };

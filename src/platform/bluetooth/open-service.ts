import { nativeSockets, openSocket } from '../tcp/native-sockets';
import type { TcpEvents, TcpSocket } from '../tcp/tcp';

/** What a paired device can be asked for. */
const SERVICES = {
  serialPort: '00001101-0000-1000-8000-00805f9b34fb',
  /** Under which a phone offers its calls. */
  handsFree: '0000111f-0000-1000-8000-00805f9b34fb',
};

/** A connection to a paired device, which behaves as one over the network. */
export const openService = (address: string, service: keyof typeof SERVICES, on: TcpEvents): TcpSocket =>
  openSocket(on, (id) => nativeSockets.connectBluetooth(id, address, SERVICES[service]));

import type { LanDiscovery, LanPlace } from '../../src/platform/discovery/discovery';
import { listenTcp, openTcp } from '../../src/platform/tcp/index.node';
import type { ListenTcp, OpenTcp, TcpSocket } from '../../src/platform/tcp/tcp';
import { createNfcField, type NfcField } from './nfc/nfc-field';

/** "out of reach" is a device in the cellar, "silent" one that hangs: it still takes connections. */
export type LanFault = 'out of reach' | 'silent';

/** What a device has of the network, and what is held to it. */
export interface LanDevice {
  readonly address: string;
  openTcp: OpenTcp;
  listenTcp: ListenTcp;
  discovery: LanDiscovery;
  tags: NfcField;
  setFault(fault: LanFault | null): void;
  /** The router has given it another address. */
  move(): void;
}

interface Line {
  ends: readonly Device[];
  socket: TcpSocket;
}

interface Device {
  address: string;
  fault: LanFault | null;
}

/**
 * The restaurant's local network on one machine. Each device has an address of its own, so that several can listen on the
 * same port; behind it stands a free port of this machine. Addresses that nobody here has are reached directly.
 */
export function createLan() {
  const devices = new Map<string, LanDevice>();
  /** The port of this machine behind each place. */
  const places = new Map<string, { device: Device; port: number }>();
  const services = new Map<string, { device: Device; port: number }>();
  const lines = new Set<Line>();
  let hasDiscovery = true;
  let given = 0;

  const nextAddress = () => `10.0.0.${(given += 1)}`;

  function cutLinesOf(device: Device): void {
    for (const { ends, socket } of lines) if (ends.includes(device)) socket.destroy();
  }

  function addDevice(): LanDevice {
    const device: Device = { address: nextAddress(), fault: null };

    const openFromHere: OpenTcp = (target, on) => {
      const place = places.get(`${target.host}:${target.port}`);
      if (!place && !target.host.startsWith('10.0.0.')) return openTcp(target, on);
      const ends = place ? [device, place.device] : [device];
      const isLost = () => ends.some(({ fault }) => fault !== null);
      // Port 1 is nobody's.
      const isThere = place && !ends.some(({ fault }) => fault === 'out of reach');
      const real = { ...target, host: '127.0.0.1', port: isThere ? place.port : 1 };
      const native = openTcp(real, {
        connected: () => on.connected(socket),
        received: (bytes) => isLost() || on.received?.(bytes),
        failed: on.failed,
        closed() {
          lines.delete(line);
          on.closed();
        },
      });
      const socket: TcpSocket = {
        ...native,
        write: (bytes, written) => (isLost() ? written(null) : native.write(bytes, written)),
      };
      const line: Line = { ends, socket };
      lines.add(line);
      return socket;
    };

    const listenHere: ListenTcp = (port, on) => {
      const placeNow = () => `${device.address}:${port}`;
      if (places.has(placeNow())) {
        queueMicrotask(() => on.failed(new Error(`${placeNow()} ascolta già`)));
        return { close: async () => {} };
      }
      const place = { device, port: 0 };
      places.set(placeNow(), place);
      const server = listenTcp(0, {
        ...on,
        listening(real) {
          place.port = real;
          on.listening?.(port);
        },
      });
      return {
        async close() {
          for (const [name, one] of places) if (one === place) places.delete(name);
          await server.close();
        },
      };
    };

    return {
      get address() {
        return device.address;
      },
      openTcp: openFromHere,
      listenTcp: listenHere,
      discovery: {
        publish: async ({ type, name }, port) => void services.set(`${name}.${type}`, { device, port }),
        async unpublish() {
          for (const [name, service] of services) if (service.device === device) services.delete(name);
        },
        async resolve({ type, name }): Promise<LanPlace | null> {
          const service = services.get(`${name}.${type}`);
          if (!hasDiscovery || !service || [device, service.device].some(({ fault }) => fault !== null)) return null;
          return { address: service.device.address, port: service.port };
        },
        localIpv4: async () => (device.fault === 'out of reach' ? null : device.address),
      },
      tags: createNfcField(),
      setFault(fault) {
        device.fault = fault;
        // What was lost on a line meanwhile can't come any more.
        if (fault === null) cutLinesOf(device);
      },
      move() {
        const before = device.address;
        device.address = nextAddress();
        const listening = [...places].filter(([, place]) => place.device === device);
        for (const [name, place] of listening) {
          places.delete(name);
          places.set(name.replace(before, device.address), place);
        }
        cutLinesOf(device);
      },
    };
  }

  return {
    /** The same device for the same name. */
    device(name: string): LanDevice {
      const known = devices.get(name) ?? addDevice();
      devices.set(name, known);
      return known;
    },
    /** Many access points keep such messages to themselves. */
    setDiscovery: (works: boolean) => void (hasDiscovery = works),
  };
}

export type Lan = ReturnType<typeof createLan>;

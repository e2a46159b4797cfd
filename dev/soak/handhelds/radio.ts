import type { LanDiscovery, LanPlace } from '../../../src/platform/discovery/discovery';
import type { CallerEvents, ListenTcp, OpenTcp, TcpServerEvents, TcpSocket } from '../../../src/platform/tcp/tcp';
import type { Dice } from '../clockwork/dice';
import type { Actor, Timeline } from '../clockwork/timeline';

/** What a device has of the house's network. */
export interface RadioDevice {
  openTcp: OpenTcp;
  listenTcp: ListenTcp;
  discovery: LanDiscovery;
  /** Behind a thick wall nothing gets lost on a connection, but it comes when the device is back. */
  setReach(isInReach: boolean): void;
}

interface Device {
  address: string;
  isInReach: boolean;
}

/** One end of a connection, and the app that has it. */
interface End {
  device: Device;
  app: Actor;
  on: CallerEvents;
  isClosed: boolean;
  /** Nothing overtakes on one connection. */
  lastArrival: number;
}

/** The house's local network. What its devices tell each other are happenings of the day. */
export function createRadio(timeline: Timeline, dice: Dice) {
  const servers = new Map<string, { device: Device; app: Actor; on: TcpServerEvents }>();
  const services = new Map<string, LanPlace & { device: Device }>();
  let held: { devices: readonly Device[]; go(): void }[] = [];
  let given = 0;

  const delayMs = () => dice.between(1, dice.falls(0.02) ? 3000 : 30);
  const at = timeline.after;

  /** Goes when both are in reach of each other. */
  function whenInReach(devices: readonly Device[], go: () => void): void {
    if (devices.every(({ isInReach }) => isInReach)) go();
    else held.push({ devices, go });
  }

  /** Whoever speaks to an app that has ended hears that nobody is there. */
  function bring(from: End, to: End, tell: () => void): void {
    whenInReach([from.device, to.device], () => {
      if (to.app.isGone) return void at(delayMs(), from.app, () => close(from));
      to.lastArrival = Math.max(to.lastArrival, timeline.now() + delayMs());
      at(to.lastArrival - timeline.now(), to.app, () => void (to.isClosed || tell()));
    });
  }

  function close(end: End): void {
    if (end.isClosed) return;
    end.isClosed = true;
    end.on.closed();
  }

  const socketOf = (mine: End, theirs: End): TcpSocket => ({
    write(bytes, written) {
      if (mine.app.isGone) return;
      if (mine.isClosed) return void at(0, mine.app, () => written(new Error('closed')));
      bring(mine, theirs, () => theirs.on.received?.(bytes));
    },
    end: () => {},
    destroy() {
      if (mine.isClosed || mine.app.isGone) return;
      bring(mine, theirs, () => close(theirs));
      at(0, mine.app, () => close(mine));
    },
  });

  const deaf: CallerEvents = { failed() {}, closed() {} };

  function addDevice(): RadioDevice {
    const device: Device = { address: `10.0.0.${(given += 1)}`, isInReach: true };
    const newEnd = (of: Device, app: Actor, on: CallerEvents): End => ({
      device: of,
      app,
      on,
      isClosed: false,
      lastArrival: 0,
    });

    return {
      openTcp({ host, port, connectTimeoutMs }, on) {
        const mine = newEnd(device, timeline.acting(), on);
        const theirs = newEnd(device, mine.app, deaf);
        const socket = socketOf(mine, theirs);
        function fail(): void {
          if (mine.isClosed) return;
          on.failed(new Error(`${host}:${port} non risponde`));
          close(mine);
        }
        const server = servers.get(`${host}:${port}`);
        const isReached = server && device.isInReach && server.device.isInReach;
        if (!isReached) at(connectTimeoutMs, mine.app, fail);
        else if (server.app.isGone) at(delayMs(), mine.app, fail);
        else {
          Object.assign(theirs, { device: server.device, app: server.app });
          bring(mine, theirs, () => {
            // The line stands, whatever whoever is called makes of it.
            bring(theirs, mine, () => on.connected(socket));
            theirs.on = server.on.accepted(socketOf(theirs, mine));
          });
        }
        return socket;
      },

      listenTcp(port, on) {
        const place = `${device.address}:${port}`;
        const server = { device, app: timeline.acting(), on };
        servers.set(place, server);
        at(0, server.app, () => on.listening?.(port));
        return {
          async close() {
            if (servers.get(place) === server) servers.delete(place);
          },
        };
      },

      discovery: {
        publish: async ({ type, name }, port) =>
          void services.set(`${name}.${type}`, { address: device.address, port, device }),
        async unpublish() {
          for (const [name, service] of services) if (service.device === device) services.delete(name);
        },
        resolve: ({ type, name }, limitMs) =>
          new Promise((resolve) => {
            const service = services.get(`${name}.${type}`);
            const isFound = service && device.isInReach && service.device.isInReach && dice.falls(0.8);
            const found = isFound ? { address: service.address, port: service.port } : null;
            setTimeout(() => resolve(found), found ? delayMs() : limitMs);
          }),
        localIpv4: async () => (device.isInReach ? device.address : null),
      },

      setReach(isInReach) {
        device.isInReach = isInReach;
        const waiting = held;
        held = [];
        for (const { devices, go } of waiting) whenInReach(devices, go);
      },
    };
  }

  return { addDevice };
}

export type Radio = ReturnType<typeof createRadio>;

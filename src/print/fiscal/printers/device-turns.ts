export interface DeviceTurns {
  /** Runs `work` once all earlier work on the device has ended, and answers what it did. */
  withDevice<Result>(deviceId: string, work: () => Promise<Result>, purpose?: DevicePurpose): Promise<Result>;
  /** Whether somebody has the device or waits for it. Whoever collects digital copies can wait, and doesn't count. */
  isBusy(deviceId: string): boolean;
  /** The same, whatever they want with it. */
  isTaken(deviceId: string): boolean;
}

type DevicePurpose = 'work' | 'collection';

interface Device {
  lastTurn: Promise<unknown>;
  users: Record<DevicePurpose, number>;
}

/** A printer talks to one at a time. `onFree` is called whenever a device has no work left. */
export function createDeviceTurns(onFree: () => void): DeviceTurns {
  const devices = new Map<string, Device>();
  const isBusy = (deviceId: string) => (devices.get(deviceId)?.users.work ?? 0) > 0;

  return {
    isBusy,
    isTaken: (deviceId) => devices.has(deviceId),
    async withDevice(deviceId, work, purpose = 'work') {
      const device = devices.get(deviceId) ?? { lastTurn: Promise.resolve(), users: { work: 0, collection: 0 } };
      devices.set(deviceId, device);
      device.users[purpose]++;
      const turn = device.lastTurn.then(work);
      device.lastTurn = turn.catch(() => {});
      try {
        return await turn;
      } finally {
        device.users[purpose]--;
        if (device.users.work + device.users.collection === 0) devices.delete(deviceId);
        if (!isBusy(deviceId)) onFree();
      }
    },
  };
}

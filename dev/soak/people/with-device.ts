import type { FailingDisk } from '../../../src/store/db/failing-disk-fixture';
import type { Actor, Timeline } from '../clockwork/timeline';

interface Device<App> {
  disk: Pick<FailingDisk, 'failures'>;
  /** Null while it is dead, or off. */
  app(): App | null;
}

/** Lets somebody do something with a device, in its own time. */
export function withDevice<App extends Actor>(
  timeline: Timeline,
  { app, disk }: Device<App>,
  deed: (app: App) => unknown,
): void {
  const running = app();
  if (!running) return;
  timeline.after(0, running, () => {
    const { failures } = disk;
    try {
      void deed(running);
    } catch (error) {
      // Whoever reads that it didn't work comes back to it later.
      if (disk.failures === failures) throw error;
    }
  });
}

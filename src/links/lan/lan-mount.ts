import { lanServerSessionOf } from '../../accounts/bar/device-mode';
import type { TillSession } from '../../store/session/till-session';

export interface MotherContext {
  /** Null while nobody works at this till. */
  session(): TillSession | null;
  onSessionChange(listener: () => void): () => void;
}

type Stop = () => Promise<void> | void;

export interface LanEnds {
  startMother(session: TillSession, context: MotherContext): Stop;
  startHandheld(session: TillSession): Stop;
}

interface Running {
  end: 'mother' | 'handheld';
  identity: string;
  stop: Stop;
}

const identityOf = (session: TillSession | null) => session && `${session.terminalId}|${session.locationId}`;

/** Runs the end of the local link that the device is, for as long as it is that. */
export function createLanMount({ startMother, startHandheld }: LanEnds) {
  const listeners = new Set<() => void>();
  let serverSession: TillSession | null = null;
  let running: Running | null = null;

  async function stopRunning(): Promise<void> {
    const { stop } = running ?? {};
    running = null;
    await stop?.();
  }

  const context: MotherContext = {
    session: () => serverSession,
    onSessionChange(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };

  return {
    /** A till that nobody works at goes on listening: its handhelds hear that it takes no orders now. */
    update(session: TillSession | null): void {
      const before = identityOf(serverSession);
      serverSession = lanServerSessionOf(session);
      const identity = identityOf(session);
      const end = session?.handheld ? 'handheld' : 'mother';
      if (running && (running.end !== end || (identity !== null && running.identity !== identity))) void stopRunning();
      if (running) {
        if (end === 'mother' && identity !== before) for (const listener of listeners) listener();
      } else if (session && identity !== null) {
        const stop = end === 'handheld' ? startHandheld(session) : startMother(session, context);
        running = { end, identity, stop };
      }
    },

    /** Resolves when the network has let go of the device. An update starts it again. */
    async stop(): Promise<void> {
      serverSession = null;
      await stopRunning();
    },
  };
}

export type LanMount = ReturnType<typeof createLanMount>;

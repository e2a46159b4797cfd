import { log } from '../../../platform/log';
import { steadyNow } from '../../../platform/steady-clock';
import { Observed } from '../../../platform/observed';
import type { AppAtWork } from '../app-at-work';

const QUEUE_WAIT_MAX_MS = 60_000;
const PRINT_WAIT_MAX_MS = 60_000;
const POLL_MS = 1000;
/** Whoever looks at the till reads first why it goes away. */
const RESTART_PAINT_MS = 700;
const RELOAD_GRACE_MS = 10_000;
/** Whoever stands before a veil without a button can't sell. */
const RELOAD_LIMIT_MS = 30_000;

/** What comes after the queue has had its time: the store, or new scripts. */
export type RestartSource = 'native' | 'ota';

export type RestartState =
  | { kind: 'sending' | 'offline'; remaining: number }
  /** "sent" and "released" leave the way to the store open; only the first knows that nothing is left to send. */
  | { kind: 'idle' | 'sent' | 'released' | 'restarting' | 'reload-failed' };

const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/** Gets what is under way out of the way of an update. Whatever can't be sent in time stays in the till's database. */
export class Restart {
  readonly state = new Observed<RestartState>({ kind: 'idle' });
  isRunning = false;
  private readonly app: () => AppAtWork;
  private readonly reload: () => Promise<void>;

  constructor(app: () => AppAtWork, reload: () => Promise<void>) {
    this.app = app;
    this.reload = reload;
  }

  /** One at a time: while one runs, another is not begun. */
  async run(source: RestartSource): Promise<void> {
    if (this.isRunning) return;
    this.isRunning = true;
    const end = await this.prepare(source);
    this.isRunning = false;
    this.state.set({ kind: end });
  }

  /** An update that somebody asked for themselves can wait. */
  giveUp(): void {
    if (this.state.get().kind === 'reload-failed') this.state.set({ kind: 'idle' });
  }

  private async prepare(source: RestartSource): Promise<'sent' | 'released' | 'reload-failed'> {
    try {
      const isSent = await this.drainQueue();
      if (source === 'native') return isSent ? 'sent' : 'released';
      await this.untilNothingIsCutOff();
      await Promise.race([this.reload(), pause(RELOAD_LIMIT_MS)]);
      await pause(RELOAD_GRACE_MS);
    } catch (error) {
      log.error('[update] riavvio non riuscito', error);
    }
    return 'reload-failed';
  }

  /** Whether the queue is known to be empty. */
  private async drainQueue(): Promise<boolean> {
    const end = steadyNow() + QUEUE_WAIT_MAX_MS;
    for (;;) {
      const queue = this.app().queue();
      const left = end - steadyNow();
      if (queue?.pending === 0) return true;
      if (!queue || left <= 0) return false;
      this.state.set({ kind: queue.isOnline ? 'sending' : 'offline', remaining: queue.pending });
      await pause(Math.min(POLL_MS, left));
    }
  }

  private async untilNothingIsCutOff(): Promise<void> {
    let printWait = 0;
    do {
      while (this.app().isMoneyInFlight()) await pause(POLL_MS);
      this.state.set({ kind: 'restarting' });
      await pause(RESTART_PAINT_MS);
      for (; this.app().isFiscalPrinting() && printWait < PRINT_WAIT_MAX_MS; printWait += POLL_MS) {
        await pause(POLL_MS);
      }
    } while (this.app().isMoneyInFlight());
  }
}

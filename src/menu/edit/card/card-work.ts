import { log } from '../../../platform/log';
import { Observed } from '../../../platform/observed';
import { editFailureText } from '../rules/edit-failure-text';

export interface CardHost {
  /** The menu has changed. */
  onDone(): void;
  onClose(): void;
}

interface Work {
  send(): Promise<unknown>;
  /** For the log. */
  failed: string;
  /** For the operator, when the failure says nothing. */
  fallback: string;
  /** A failure that comes to the same as a success, and what to say about it. */
  settledBy?: (error: unknown) => string | null;
}

/**
 * What one card has under way: one thing at a time. Once the card is gone, and maybe another in its place, an answer only
 * brings the menu up to date.
 */
export class CardWork {
  readonly state = new Observed<{ busy: boolean; error: string | null }>({ busy: false, error: null });
  private host: CardHost;
  isOpen = false;

  constructor(host: CardHost) {
    this.host = host;
  }

  serve(host: CardHost): void {
    this.host = host;
  }

  readonly open = (): (() => void) => {
    this.isOpen = true;
    return () => void (this.isOpen = false);
  };

  /** True when it was done. */
  async run({ send, failed, fallback, settledBy }: Work): Promise<boolean> {
    if (this.state.get().busy) return false;
    this.state.set({ busy: true, error: null });
    try {
      await send();
    } catch (error) {
      log.warn(failed, error);
      const settled = settledBy?.(error) ?? null;
      if (this.isOpen) this.state.set({ busy: false, error: settled ?? (editFailureText(error) || fallback) });
      if (settled !== null) this.host.onDone();
      return false;
    }
    this.state.set({ busy: false, error: null });
    this.host.onDone();
    if (this.isOpen) this.host.onClose();
    return true;
  }
}

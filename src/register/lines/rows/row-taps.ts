import { steadyNow } from '../../../platform/steady-clock';

/** Tells the taps that mean a row from those that a hurried finger sends after them. */
export class RowTaps {
  private readonly hurryMs: number;
  private rowId: string | null = null;
  private at = -Infinity;

  constructor(hurryMs: number) {
    this.hurryMs = hurryMs;
  }

  /** Whether a tap on the row counts: the second half of a double tap doesn't. */
  count(rowId: string): boolean {
    const now = steadyNow();
    const isEcho = now - this.at < this.hurryMs && (this.rowId === null || this.rowId === rowId);
    this.at = now;
    if (!isEcho) this.rowId = rowId;
    return !isEcho;
  }

  /** A slow device only hears the next tap once it has drawn what the last one changed. */
  readonly drawn = (): void => {
    this.at = steadyNow();
  };

  /** Another row has come up under the finger. For as long as it goes on tapping, it means the one that has gone. */
  rowGone(): void {
    this.rowId = null;
    this.at = steadyNow();
  }
}

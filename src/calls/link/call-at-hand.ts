import type { PhoneCaller } from '../../platform/hands-free/link-to-phone';
import { Observed } from '../../platform/observed';

export interface RungCall {
  caller: PhoneCaller;
  /** What has become of it. */
  is: 'answered' | 'ended' | 'missed' | 'ringing';
  /** "waiting": put aside for a moment, to be opened again. */
  shown: 'closed' | 'open' | 'waiting';
}

/** The last call from outside, and what the operator has done with it. */
export class CallAtHand extends Observed<RungCall | null> {
  constructor() {
    super(null);
  }

  rings = (caller: PhoneCaller): void => this.set({ caller, is: 'ringing', shown: 'open' });

  becomes(is: RungCall['is']): void {
    const call = this.get();
    if (!call) return;
    // Whoever has hung up waits no longer.
    this.set({ ...call, is, shown: is === 'missed' && call.shown === 'waiting' ? 'closed' : call.shown });
  }

  show = (shown: RungCall['shown']): void => {
    const call = this.get();
    if (call && call.shown !== shown) this.set({ ...call, shown });
  };
}

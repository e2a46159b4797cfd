import { cardTxInFlight } from '../../card/card-tx-in-flight';
import { log } from '../../platform/log';
import type { LocalDb } from '../../store/local-db';

const CARD_IN_FLIGHT_POLL_MS = 5000;

/** Whether a card was being charged when last looked, for as long as somebody wants to know; a failed look changes nothing. */
export class CardInFlight {
  private readonly db: LocalDb;
  private inFlight = false;
  private readonly listeners = new Set<() => void>();
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor(db: LocalDb) {
    this.db = db;
  }

  readonly get = (): boolean => this.inFlight;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    if (this.listeners.size === 1) {
      this.look();
      this.timer = setInterval(this.look, CARD_IN_FLIGHT_POLL_MS);
    }
    return () => {
      this.listeners.delete(listener);
      if (this.listeners.size === 0) clearInterval(this.timer);
    };
  };

  private readonly look = (): void => {
    const before = this.inFlight;
    try {
      this.inFlight = cardTxInFlight(this.db);
    } catch (error) {
      log.error('aggiornamento: stato della carta non leggibile', error);
    }
    if (this.inFlight !== before) for (const listener of this.listeners) listener();
  };
}

import { cardTxInFlight } from '../../card/card-tx-in-flight';
import { log } from '../../platform/log';
import { StoredRead } from '../../store/db/stored-read';
import type { LocalDb } from '../../store/local-db';

/** Whether a card is being charged, for as long as somebody wants to know; a failed look changes nothing. */
export class CardInFlight {
  private readonly stored: StoredRead;
  private inFlight = false;
  private readonly listeners = new Set<() => void>();
  private stopFollowing = (): void => {};

  constructor(db: LocalDb) {
    this.stored = new StoredRead(db);
  }

  readonly get = (): boolean => this.inFlight;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    if (this.listeners.size === 1) {
      this.look();
      this.stopFollowing = this.stored.follow(this.look);
    }
    return () => {
      this.listeners.delete(listener);
      if (this.listeners.size === 0) this.stopFollowing();
    };
  };

  private readonly look = (): void => {
    const before = this.inFlight;
    try {
      this.inFlight = this.stored.read(cardTxInFlight);
    } catch (error) {
      log.error('aggiornamento: stato della carta non leggibile', error);
    }
    if (this.inFlight !== before) for (const listener of this.listeners) listener();
  };
}

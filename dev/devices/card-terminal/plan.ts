/** What a guest does at a card terminal, and so what becomes of the money. */
export type GuestAct = 'approved' | 'canceled' | 'declined';

/** What happens to a payment. */
export interface CardPlan {
  ends: GuestAct;
  /** How long the guest takes. */
  afterMs?: number;
  /**
   * What the till hears of it, when that isn't how it ended: nothing at all, only that the terminal has the amount, a line
   * that is cut, an answer garbled on its way, or that the terminal itself doesn't know, with or without its number.
   */
  says?: 'cut' | 'garbled' | 'nothing' | 'only_ack' | 'unclear' | 'unclear_without_stan';
}

/** A payment that the terminal has done with, whatever the till knows of it. */
export interface TerminalPayment {
  /** The terminal's running number. */
  stan: string;
  amountCents: number;
  ends: GuestAct;
  printText: string;
  says: CardPlan['says'];
}

/** Who reads the texts: somebody at a till, or somebody who uses the app without one. */
export type UpdateAudience = 'till' | 'employee';

/** What an update has to know of the app that it would interrupt. Each answer is that of the moment. */
export interface AppAtWork {
  audience(): UpdateAudience;
  /** How many commands are on their way; null while nobody is there to send them. */
  queue(): { pending: number; isOnline: boolean } | null;
  /** Doesn't wait for the next try that is due. */
  sendNow(): void;
  /** A card is charged, or money was taken that is written down nowhere yet. */
  isMoneyInFlight(): boolean;
  /** A document in a fiscal printer's hands: cut off, somebody would have to look whether it was issued. */
  isFiscalPrinting(): boolean;
  /** Tells when somebody comes to the queue or leaves it, money is taken or written down, or the audience is another. */
  onChange(listener: () => void): void;
}

export const APP_NOT_STARTED: AppAtWork = {
  audience: () => 'till',
  queue: () => null,
  sendNow: () => {},
  isMoneyInFlight: () => false,
  isFiscalPrinting: () => false,
  onChange: () => {},
};

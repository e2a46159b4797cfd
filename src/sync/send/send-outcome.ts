/** What became of a command that was to leave. */
export type SendOutcome =
  | 'sent'
  /** Waits for a person, or was given up. */
  | 'flagged'
  /** The cloud said no for now. */
  | 'retried'
  /** Nobody judged it. */
  | 'unanswered'
  /** Waits for somebody with the right to send it. */
  | 'parked';

/** How many commands of a pass had which outcome. */
export type SendTally = Record<SendOutcome, number>;

export const emptyTally = (): SendTally => ({ sent: 0, flagged: 0, retried: 0, unanswered: 0, parked: 0 });

export const tried = ({ sent, flagged, retried, unanswered, parked }: SendTally): number =>
  sent + flagged + retried + unanswered + parked;

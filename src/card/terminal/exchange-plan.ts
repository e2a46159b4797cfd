export type ExchangeFailure = 'aborted' | 'connection_lost' | 'no_answer' | 'unreachable' | 'unreadable_response';

/** The line of an aborted exchange whose request is with the terminal: the guest may still be paying. */
export interface OpenLine<Value> {
  /** What the terminal said in the end, or null; the line is free by then. */
  answer: Promise<Value | null>;
  close(): void;
}

export type CardExchangeResult<Value> =
  | { kind: 'result'; value: Value }
  | { kind: 'failed'; reason: ExchangeFailure; openLine?: OpenLine<Value> };

export type ExchangeStage = 'awaiting_result' | 'sent';

export interface ExchangePlan<Value> {
  /** What it is, in the log. */
  label: string;
  ip: string | null;
  port: number | null;
  payload: Uint8Array;
  /** Null for a message that isn't the awaited answer. */
  parse(payload: Uint8Array): Value | null;
  connectTimeoutMs: number;
  totalTimeoutMs: number;
  /** Told right before the request is written: when it throws, nothing is. */
  onState?: (stage: ExchangeStage) => void;
  signal?: AbortSignal;
  /** Whether an abort leaves the line open for an answer that still comes. */
  staysOpen?: boolean;
}

/** One conversation of the till with somebody. */
export interface Meeting {
  hear(bytes: Uint8Array): Promise<void> | void;
  end?(): Promise<unknown> | void;
  /** Whether the till still holds what it held before. */
  isUnchanged?(): boolean;
}

export interface Listener {
  /** What is usually said to it. */
  samples: readonly Uint8Array[];
  /** The most that comes at once, where it isn't a whole network's. */
  chunkBytes?: number;
  meet(): Promise<Meeting> | Meeting;
  close?(): Promise<void>;
}

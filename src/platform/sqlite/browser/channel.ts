/** Who may touch the shared memory: the page to ask, the worker to answer. */
export const PAGE = 0;
export const WORKER = 1;
export type Side = typeof PAGE | typeof WORKER;

/** The message after which nobody listens any more. */
export const GOODBYE = new Uint8Array();

const TURN = 0;
const LENGTH = 1;
const REMAINING = 2;
const HEADER_BYTES = 16;
const MEMORY_BYTES = 1 << 20;

export const createSharedMemory = (): SharedArrayBuffer => new SharedArrayBuffer(HEADER_BYTES + MEMORY_BYTES);

/** Blocks until the turn is no longer the other side's. */
type WaitWhile = (control: Int32Array, index: number, value: Side) => void;

/** A browser forbids its page to sleep, so it looks again until the answer is there: some hundredths of a millisecond. */
const pageWaits: WaitWhile = (control, index, value) => {
  while (Atomics.load(control, index) === value);
};

/** A gesture's statements follow each other closely, and waking from sleep takes longer than most of them. */
const LOOKS_BEFORE_SLEEP = 20_000;

const workerWaits: WaitWhile = (control, index, value) => {
  for (let look = 0; look < LOOKS_BEFORE_SLEEP; look++) if (Atomics.load(control, index) !== value) return;
  while (Atomics.load(control, index) === value) Atomics.wait(control, index, value);
};

/**
 * One end of the shared memory between the page and its database worker. They take turns: one sends a message, the
 * other receives it and sends one back. What doesn't fit goes over in pieces, the turn coming back after each.
 */
export class Channel {
  private readonly control: Int32Array;
  private readonly memory: Uint8Array;
  private readonly other: Side;
  private readonly waitWhile: WaitWhile;
  private readonly received = new Uint8Array(MEMORY_BYTES);

  constructor(memory: SharedArrayBuffer, side: Side) {
    this.control = new Int32Array(memory, 0, HEADER_BYTES / 4);
    this.memory = new Uint8Array(memory, HEADER_BYTES);
    this.other = side === PAGE ? WORKER : PAGE;
    this.waitWhile = side === PAGE ? pageWaits : workerWaits;
  }

  send(message: Uint8Array): void {
    let sent = 0;
    do {
      if (sent > 0) this.awaitTurn();
      const piece = message.subarray(sent, sent + MEMORY_BYTES);
      sent += piece.length;
      this.memory.set(piece);
      this.control[LENGTH] = piece.length;
      this.control[REMAINING] = message.length - sent;
      this.passTurn();
    } while (sent < message.length);
  }

  /** The bytes are good until the next message arrives. */
  receive(): Uint8Array {
    this.awaitTurn();
    let length = this.control[LENGTH]!;
    const size = length + this.control[REMAINING]!;
    const message = size <= MEMORY_BYTES ? this.received.subarray(0, size) : new Uint8Array(size);
    message.set(this.memory.subarray(0, length));
    while (length < size) {
      this.passTurn();
      this.awaitTurn();
      const piece = this.control[LENGTH]!;
      message.set(this.memory.subarray(0, piece), length);
      length += piece;
    }
    return message;
  }

  private awaitTurn(): void {
    this.waitWhile(this.control, TURN, this.other);
  }

  private passTurn(): void {
    Atomics.store(this.control, TURN, this.other);
    Atomics.notify(this.control, TURN);
  }
}

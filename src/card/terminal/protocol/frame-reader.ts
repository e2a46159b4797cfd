import { concatBytes } from '@noble/hashes/utils.js';
import { readAscii } from './ascii';
import { ACK, ACK_FRAME, buildFrame, EOT, ETX, KEEPALIVE, NAK, NAK_FRAME, SOH, STX } from './framing';

export type ReaderEvent =
  | { kind: 'ack' | 'nak' | 'eot' | 'keepalive' }
  | { kind: 'display'; text: string }
  | { kind: 'frame'; payload: Uint8Array; lrcOk: boolean }
  /** A byte that fits nowhere: the beginning of a broken display line or of an endless frame, too. */
  | { kind: 'stray'; byte: number };

const DISPLAY_TEXT_LENGTH = 20;
const DISPLAY_LENGTH = DISPLAY_TEXT_LENGTH + 2;
const MAX_FRAME_PAYLOAD = 1000;

const SIGNALS = new Map<number, ReaderEvent>([
  [ACK, { kind: 'ack' }],
  [NAK, { kind: 'nak' }],
  [EOT, { kind: 'eot' }],
  [KEEPALIVE, { kind: 'keepalive' }],
]);

/** Some terminals acknowledge with a whole frame, others with its first byte alone. */
const REST_AFTER = new Map([
  [ACK, ACK_FRAME.subarray(1)],
  [NAK, NAK_FRAME.subarray(1)],
]);

const NOTHING = new Uint8Array(0);

/** Makes events of the bytes of one connection, however they are cut up on their way. */
export class FrameReader {
  private held: Uint8Array = NOTHING;
  private inFrame = false;
  private rest: Uint8Array = NOTHING;

  push(bytes: Uint8Array): ReaderEvent[] {
    this.held = concatBytes(this.held, bytes);
    const events: ReaderEvent[] = [];
    for (;;) {
      const before = this.held.length;
      const wasInFrame = this.inFrame;
      const event = this.inFrame ? this.readFrame() : this.readByte();
      if (event) events.push(event);
      if (this.held.length === before && this.inFrame === wasInFrame) return events;
    }
  }

  private take(count: number): Uint8Array {
    const taken = this.held.subarray(0, count);
    this.held = this.held.subarray(count);
    return taken;
  }

  private readByte(): ReaderEvent | null {
    const [byte] = this.held;
    if (byte === undefined) return null;
    if (byte === this.rest[0]) {
      this.rest = this.rest.subarray(1);
      this.take(1);
      return null;
    }
    this.rest = REST_AFTER.get(byte) ?? NOTHING;
    if (byte === SOH) return this.readDisplay();
    this.take(1);
    if (byte === STX) {
      this.inFrame = true;
      return null;
    }
    return SIGNALS.get(byte) ?? { kind: 'stray', byte };
  }

  private readDisplay(): ReaderEvent | null {
    if (this.held.length < DISPLAY_LENGTH) return null;
    if (this.held[DISPLAY_LENGTH - 1] !== EOT) return { kind: 'stray', byte: this.take(1)[0]! };
    return { kind: 'display', text: readAscii(this.take(DISPLAY_LENGTH).subarray(1, -1)) };
  }

  private readFrame(): ReaderEvent | null {
    // Only as far as a frame may go: what follows may be long, and would be searched for each beginning in it.
    const end = this.held.subarray(0, MAX_FRAME_PAYLOAD + 1).indexOf(ETX);
    const length = end === -1 ? this.held.length : end;
    if (length > MAX_FRAME_PAYLOAD) {
      this.inFrame = false;
      return { kind: 'stray', byte: STX };
    }
    // The check byte follows the end.
    if (end === -1 || this.held.length < end + 2) return null;
    this.inFrame = false;
    const payload = this.take(end).slice();
    const [, lrc] = this.take(2);
    return { kind: 'frame', payload, lrcOk: lrc === buildFrame(payload).at(-1) };
  }
}

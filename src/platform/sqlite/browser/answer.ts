import type { SqliteValue } from '../binding';
import { GrowingBytes } from './growing-bytes';

const CELL = { null: 0, number: 1, text: 2, blob: 3 } as const;

/** Where the texts begin. */
const HEADER_BYTES = 4;

/**
 * An answer is a list of cells, with the content of all its texts behind them in one piece: the page decodes that once
 * and cuts it up, which is ten times faster than decoding text by text. So a text's cell holds its length in JavaScript's
 * own units, not in bytes.
 */
export class AnswerWriter {
  private readonly cells = new GrowingBytes();
  private readonly texts = new GrowingBytes();

  begin(): void {
    this.cells.length = HEADER_BYTES;
    this.texts.length = 0;
  }

  null(): void {
    this.put(CELL.null, 1);
  }

  number(value: number): void {
    const at = this.put(CELL.number, 9);
    this.cells.view.setFloat64(at + 1, value);
  }

  blob(memory: Uint8Array, start: number, length: number): void {
    const at = this.put(CELL.blob, 5 + length);
    this.cells.view.setInt32(at + 1, length);
    this.cells.bytes.set(memory.subarray(start, start + length), at + 5);
  }

  /** Copies UTF-8 and counts its units on the way. */
  text(memory: Uint8Array, start: number, length: number): void {
    this.texts.reserve(length);
    const { bytes } = this.texts;
    const to = this.texts.length;
    let units = 0;
    for (let i = 0; i < length; i++) {
      const byte = memory[start + i]!;
      bytes[to + i] = byte;
      if (byte < 0x80 || byte >= 0xc0) units += byte >= 0xf0 ? 2 : 1;
    }
    this.texts.length += length;
    const at = this.put(CELL.text, 5);
    this.cells.view.setInt32(at + 1, units);
  }

  finish(): Uint8Array {
    const textsAt = this.cells.length;
    this.cells.view.setInt32(0, textsAt);
    this.cells.reserve(this.texts.length);
    this.cells.bytes.set(this.texts.written(), textsAt);
    this.cells.length += this.texts.length;
    return this.cells.written();
  }

  private put(kind: number, size: number): number {
    const at = this.cells.length;
    this.cells.reserve(size);
    this.cells.view.setUint8(at, kind);
    this.cells.length += size;
    return at;
  }
}

const utf8 = new TextDecoder('utf-8', { ignoreBOM: true });

export class AnswerReader {
  private readonly answer: Uint8Array;
  private readonly view: DataView;
  private readonly textsAt: number;
  private readonly texts: string;
  private at = HEADER_BYTES;
  private textAt = 0;

  constructor(answer: Uint8Array) {
    this.answer = answer;
    this.view = new DataView(answer.buffer, answer.byteOffset, answer.byteLength);
    this.textsAt = this.view.getInt32(0);
    this.texts = utf8.decode(answer.subarray(this.textsAt));
  }

  hasMore(): boolean {
    return this.at < this.textsAt;
  }

  next(): SqliteValue {
    const kind = this.view.getUint8(this.at);
    const value = this.at + 1;
    if (kind === CELL.null) {
      this.at = value;
      return null;
    }
    if (kind === CELL.number) {
      this.at = value + 8;
      return this.view.getFloat64(value);
    }
    const length = this.view.getInt32(value);
    this.at = value + 4;
    if (kind === CELL.text) return this.texts.substring(this.textAt, (this.textAt += length));
    this.at += length;
    return this.answer.slice(value + 4, this.at);
  }
}

import { concatBytes } from '@noble/hashes/utils.js';

export interface HttpResponse {
  status: number;
  body: Uint8Array;
}

const CR = 13;
const LF = 10;
const FIRST_ROOM = 16 * 1024;

interface Head {
  status: number;
  /** Where the body begins. */
  end: number;
  length: 'chunked' | 'until the end' | number;
}

/** Makes one answer of the bytes of a connection. Each is looked at once, however they are cut up on their way. */
export class ResponseReader {
  private readonly maxBytes: number;
  private size = 0;
  private held = new Uint8Array(FIRST_ROOM);
  /** How far the bytes are made out. */
  private at = 0;
  private head: Head | null = null;
  private readonly chunks: Uint8Array[] = [];

  constructor(maxBytes: number) {
    this.maxBytes = maxBytes;
  }

  /** Whoever says that much doesn't mean to answer. */
  isEndless(): boolean {
    return this.size > this.maxBytes;
  }

  /** The answer, once it is whole. */
  push(bytes: Uint8Array): HttpResponse | null {
    if (this.isEndless()) return null;
    this.hold(bytes);
    return this.read(false);
  }

  /** The answer, if the end of the connection makes it whole. */
  end(): HttpResponse | null {
    return this.read(true);
  }

  private hold(bytes: Uint8Array): void {
    const size = this.size + bytes.length;
    if (size > this.held.length) {
      const roomier = new Uint8Array(Math.max(size, this.held.length * 2));
      roomier.set(this.held.subarray(0, this.size));
      this.held = roomier;
    }
    this.held.set(bytes, this.size);
    this.size = size;
  }

  private read(ended: boolean): HttpResponse | null {
    this.head ??= this.readHead();
    if (!this.head || this.head.status === 0) return null;
    const { status, end, length } = this.head;
    if (length === 'chunked') return this.readChunks() ? { status, body: concatBytes(...this.chunks) } : null;
    const isWhole = length === 'until the end' ? ended : this.size >= end + length;
    return isWhole
      ? { status, body: this.held.slice(end, length === 'until the end' ? this.size : end + length) }
      : null;
  }

  private lineEnd(): number {
    const lf = this.held.indexOf(LF, this.at);
    return lf < this.size ? lf : -1;
  }

  private readHead(): Head | null {
    for (let lf = this.lineEnd(); lf !== -1; lf = this.lineEnd()) {
      this.at = lf + 1;
      if (this.held[lf - 1] !== CR || this.held[lf - 2] !== LF) continue;
      const text = textOf(this.held.subarray(0, this.at));
      const length = /^content-length: *(\d+)/im.exec(text)?.[1];
      return {
        status: Number(/^HTTP\/1\.\d (\d{3})/.exec(text)?.[1] ?? 0),
        end: this.at,
        length: /^transfer-encoding: *chunked/im.test(text) ? 'chunked' : length ? Number(length) : 'until the end',
      };
    }
    return null;
  }

  /** Whether the last chunk is there. */
  private readChunks(): boolean {
    for (let lf = this.lineEnd(); lf !== -1; lf = this.lineEnd()) {
      const size = parseInt(textOf(this.held.subarray(this.at, lf)), 16);
      if (size === 0) return true;
      const end = lf + 1 + size;
      if (!(size > 0 && end <= this.size)) return false;
      this.chunks.push(this.held.slice(lf + 1, end));
      // A chunk closes with a line end of its own.
      this.at = end + 2;
    }
    return false;
  }
}

const textOf = (bytes: Uint8Array) => new TextDecoder().decode(bytes);

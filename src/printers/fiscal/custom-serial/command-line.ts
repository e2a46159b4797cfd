import { concatBytes } from '@noble/hashes/utils.js';
import { log } from '../../../platform/log';
import type { SerialLink } from '../../transports/serial-link';
import { RtUnreachableError } from '../rt-unreachable-error';
import { ACK, buildFrame, parseReply } from './frame';

/** The printer didn't carry the command out. Any other error leaves that open. */
export class Refused extends Error {}

const NACK = 'La stampante ha rifiutato il comando (NACK)';
const DRAIN_MAX_READS = 20;
/** Far more than any answer, or than all those that came too late. */
const MAX_HEARD_BYTES = 16 * 1024;

interface SendOptions {
  /** For each group of bytes. */
  timeoutMs: number;
  /** What must not happen twice is sent once, even when the answer is garbled. */
  isOnce?: boolean;
}

/** One command at a time on the line, each with its answer. */
export class CommandLine {
  private readonly link: SerialLink;
  private counter = 0;

  constructor(link: SerialLink) {
    this.link = link;
  }

  async open(path: string, baud: number): Promise<void> {
    await this.link.open(path, baud);
    this.counter = 0;
  }

  close(): Promise<void> {
    return this.link.close();
  }

  async send(command: string, { timeoutMs, isOnce = false }: SendOptions): Promise<string> {
    // A frame that comes again with its old counter is the same command, not another one.
    const frame = buildFrame(this.counter, command);
    this.counter = (this.counter + 1) % 100;
    const first = await this.exchange(frame, command, timeoutMs);
    if (first.kind === 'reply') return first.payload;
    if (isOnce) throw first.kind === 'nack' ? new Refused(NACK) : new Error(NACK);
    const second = await this.exchange(frame, command, timeoutMs);
    if (second.kind === 'reply') return second.payload;
    throw new Error(NACK);
  }

  private async exchange(frame: Uint8Array, command: string, timeoutMs: number) {
    await this.drain();
    await this.link.write(frame);
    let received = new Uint8Array(0);
    let heardBytes = 0;
    for (;;) {
      const reply = parseReply(received);
      if (reply.kind === 'nack' || reply.kind === 'corrupt') return reply;
      if (reply.kind === 'incomplete') {
        const more = await this.link.read(timeoutMs);
        if (more.length === 0) throw new RtUnreachableError('La stampante non ha risposto');
        heardBytes += more.length;
        if (heardBytes > MAX_HEARD_BYTES) throw new RtUnreachableError('La stampante non smette di parlare');
        received = concatBytes(received, more);
        continue;
      }
      await this.link.write(Uint8Array.of(ACK));
      if (reply.kind === 'error') throw new Refused(`Errore stampante (ERR${reply.code})`);
      if (reply.payload.startsWith(command.slice(0, 4))) return reply;
      log.warn('[custom-serial] risposta di un altro comando scartata', reply.payload.slice(0, 4));
      // Ours may have come in the same breath.
      received = new Uint8Array(reply.rest);
    }
  }

  /** A late answer must not be taken for the next one. */
  private async drain(): Promise<void> {
    for (let reads = 0; reads < DRAIN_MAX_READS; reads++) {
      if ((await this.link.read(0)).length === 0) return;
    }
  }
}

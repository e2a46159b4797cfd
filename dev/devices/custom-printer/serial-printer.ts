import { createServer, type Socket } from 'node:net';
import { FiscalMemory } from '../fiscal-printer/fiscal-memory';
import { PrinterError, REFUSED } from '../fiscal-printer/printer-error';
import { listen, stopListening } from '../listen';
import { factorySettings } from './printer-settings';
import { COMMANDS, type SerialPrinter } from './serial-commands';

const STX = '\x02';
const ETX = '\x03';
const ACK = '\x06';
const NAK = '\x15';

export interface SerialFault {
  /** What the command that goes wrong begins with. */
  at: string;
  /**
   * "refused", "nack" and "silent": it isn't carried out. "mute" and "garbled": it is, but the answer is lost or spoilt.
   * "crossed": the answer to an earlier command comes first.
   */
  kind: 'refused' | 'nack' | 'silent' | 'mute' | 'garbled' | 'crossed';
}

interface Options {
  serialNumber?: string;
  now?: () => number;
  show?: (paper: string[]) => void;
}

const checksum = (text: string) => String(Buffer.from(text, 'latin1').reduce((sum, byte) => sum + byte, 0) % 100);
const framed = (content: string) => `${STX}${content}${checksum(content).padStart(2, '0')}${ETX}`;

/** The fiscal printer built into a till, with a socket in place of its serial line. */
export async function startSerialPrinter({ serialNumber = '72FS7654321', now = Date.now, show }: Options = {}) {
  const printer: SerialPrinter = {
    memory: new FiscalMemory(serialNumber, now),
    settings: factorySettings(),
    state: { paper: 'ok', silent: false, cuts: 0, clockDoubts: [] },
    open: null,
    draftHeader: [],
    now,
    show,
  };
  const planned: SerialFault[] = [];
  const commands: string[] = [];
  const callers = new Set<Socket>();

  /** What the printer has to say, and what of it gets out. Null: it hasn't carried the command out. */
  function answer(counter: string, command: string): { reply: string | null; heard: string } {
    const at = planned.findIndex((fault) => command.startsWith(fault.at));
    const kind = at === -1 ? null : planned.splice(at, 1)[0]!.kind;
    if (printer.state.silent || kind === 'silent') return { reply: null, heard: '' };
    if (kind === 'nack') return { reply: null, heard: NAK };
    commands.push(command);
    const payload = kind === 'refused' ? errorOf(REFUSED.notNow) : run(printer, command);
    const reply = ACK + (payload.startsWith('ERR') ? payload : framed(`${counter}0${payload}`));
    const spoilt: Partial<Record<SerialFault['kind'], string>> = {
      mute: '',
      garbled: `${reply.slice(0, -2)}?${ETX}`,
      crossed: `${ACK}${framed('9909999')}${reply.slice(1)}`,
    };
    return { reply, heard: (kind && spoilt[kind]) ?? reply };
  }

  const server = createServer((socket) => {
    callers.add(socket.setNoDelay());
    socket.on('close', () => callers.delete(socket)).on('error', () => socket.destroy());
    let received = '';
    /** The last frame, until the till has acknowledged its answer: when it comes again, it is the same command. */
    let unheard: { frame: string; reply: string } | null = null;
    socket.on('data', (bytes) => {
      received += bytes.toString('latin1');
      for (;;) {
        // oxlint-disable-next-line no-control-regex
        const [whole, frame] = /^[^\x02\x06]*(?:\x06|\x02([^\x03]*)\x03)/.exec(received) ?? [];
        if (whole === undefined) return;
        received = received.slice(whole.length);
        if (frame === undefined) {
          unheard = null;
          continue;
        }
        const content = frame.slice(0, -2);
        if (framed(content) !== STX + frame + ETX) {
          socket.write(NAK);
          continue;
        }
        if (unheard?.frame === frame) {
          socket.write(unheard.reply, 'latin1');
          continue;
        }
        const { reply, heard } = answer(content.slice(0, 2), content.slice(3));
        unheard = reply === null ? null : { frame, reply };
        socket.write(heard, 'latin1');
      }
    });
  });

  const { memory, settings, state } = printer;
  return {
    memory,
    settings,
    state,
    port: await listen(server, null),
    /** What it has carried out or refused. */
    commands,
    next: (fault: SerialFault) => void planned.push(fault),
    stop: () => stopListening(server, () => callers.forEach((socket) => socket.destroy())),
  };
}

const errorOf = (status: number) => `ERR${String(status).padStart(2, '0')}`;

function run(printer: SerialPrinter, command: string): string {
  for (const [pattern, carryOut] of COMMANDS) {
    const fields = pattern.exec(command);
    if (!fields) continue;
    try {
      return command.slice(0, 4) + (carryOut(printer, ...fields.slice(1)) ?? '');
    } catch (error) {
      if (!(error instanceof PrinterError)) throw error;
      return errorOf(error.status);
    }
  }
  return errorOf(REFUSED.unknownCommand);
}

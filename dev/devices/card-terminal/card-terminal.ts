import { createServer } from 'node:net';
import { asciiBytes, readAscii } from '../../../src/card/terminal/protocol/ascii';
import { FrameReader } from '../../../src/card/terminal/protocol/frame-reader';
import { ACK_FRAME, buildFrame, EOT, KEEPALIVE, NAK_FRAME, SOH } from '../../../src/card/terminal/protocol/framing';
import { listen, stopListening } from '../listen';
import type { GuestDesk } from './guest-page';
import { readRequest, refusalMessage, resultMessage, statusMessage, type TerminalRequest } from './messages';
import type { CardPlan, GuestAct, TerminalPayment } from './plan';

/** What a till speaks on, as the terminal has it. */
export interface TerminalLine {
  readonly writable: boolean;
  write(bytes: Uint8Array): unknown;
  destroy(): unknown;
  resetAndDestroy(): unknown;
  on(event: 'data', hear: (bytes: Uint8Array) => void): unknown;
  on(event: 'close' | 'error', hear: () => void): unknown;
}

interface TerminalOptions {
  name?: string;
  tid?: string;
  now?: () => number;
  /** What guests do for whom nothing is planned; without it they wait for whoever plays them. */
  guest?: () => CardPlan;
}

interface CardTerminalOptions extends TerminalOptions {
  port?: number | null;
}

const KEEPALIVE_MS = 1000;

/** A payment for which nobody planned anything waits for whoever plays the guest. */
interface Waiting {
  amountCents: number;
  text: string;
  act(ends: GuestAct): void;
}

/** A card terminal. It has one line: while a till holds it, no other gets through. */
export function createCardTerminal(options: TerminalOptions = {}) {
  const { name = 'POS', tid = '12345678', now = Date.now, guest } = options;
  const planned: CardPlan[] = [];
  const journal: TerminalPayment[] = [];
  const state = { status: '2' };
  const timers = new Set<NodeJS.Timeout>();
  let waiting: Waiting | null = null;
  let atWork = false;
  let line: TerminalLine | null = null;

  const after = (ms: number) =>
    new Promise<void>((resolve) => {
      const timer = setTimeout(() => {
        timers.delete(timer);
        resolve();
      }, ms);
      timers.add(timer);
    });

  const guestAt = (amountCents: number, text: string) =>
    new Promise<GuestAct>((act) => (waiting = { amountCents, text, act })).finally(() => (waiting = null));

  async function pay(socket: TerminalLine, { amountCents, printText }: Extract<TerminalRequest, { kind: 'payment' }>) {
    if (atWork) {
      send(socket, ACK_FRAME);
      return answer(socket, refusalMessage(tid, 'TERMINALE OCCUPATO'));
    }
    atWork = true;
    const plan = planned.shift() ?? guest?.();
    const says = plan?.says;
    if (says !== 'nothing') send(socket, ACK_FRAME);
    const silent = says === 'nothing' || says === 'only_ack';
    if (!silent) send(socket, Uint8Array.of(SOH, ...asciiBytes('INSERIRE CARTA'.padEnd(20)), EOT));
    const beat = setInterval(() => silent || send(socket, Uint8Array.of(KEEPALIVE)), KEEPALIVE_MS);
    timers.add(beat);
    const ends = plan ? await after(plan.afterMs ?? 0).then(() => plan.ends) : await guestAt(amountCents, printText);
    clearInterval(beat);
    atWork = false;

    const payment = { stan: String(journal.length + 1).padStart(6, '0'), amountCents, ends, printText, says };
    journal.push(payment);
    if (says === 'cut') socket.resetAndDestroy();
    else if (!silent) answer(socket, resultMessage(tid, payment), says === 'garbled');
  }

  const ANSWERS = {
    payment: pay,
    // Asked later, it knows.
    last_result: (socket: TerminalLine) =>
      acknowledged(socket, resultMessage(tid, journal.at(-1) && { ...journal.at(-1)!, says: undefined })),
    status: (socket: TerminalLine) => acknowledged(socket, statusMessage(tid, now(), state.status)),
  };

  function connected(socket: TerminalLine): void {
    // It goes on holding its port: another world on this machine would take it at once.
    if (line) return void socket.resetAndDestroy();
    line = socket;
    const reader = new FrameReader();
    socket.on('data', (bytes) => {
      for (const event of reader.push(bytes)) {
        if (event.kind === 'nak') repeat(socket);
        if (event.kind !== 'frame') continue;
        const request = event.lrcOk ? readRequest(readAscii(event.payload)) : null;
        if (request) void ANSWERS[request.kind](socket, request as never);
        else send(socket, NAK_FRAME);
      }
    });
    // A till that breaks off changes nothing for the guest.
    socket.on('error', () => socket.destroy());
    socket.on('close', () => void (line = null));
  }

  const desk: GuestDesk = {
    name,
    waiting: () => waiting,
    act: (ends) => waiting?.act(ends),
  };

  return {
    connected,
    desk,
    state,
    /** What it has done with, in the order of its numbers: the truth about the money. */
    journal: journal as readonly TerminalPayment[],
    /** What becomes of the next payment that has no plan yet. */
    next: (plan: CardPlan) => void planned.push(plan),
    switchOff(): void {
      for (const timer of timers) clearTimeout(timer);
      line?.destroy();
    },
  };
}

/** One on the local network. */
export async function startCardTerminal({ port: wanted = null, ...options }: CardTerminalOptions = {}) {
  const { connected, switchOff, ...terminal } = createCardTerminal(options);
  const server = createServer(connected);
  const port = await listen(server, wanted);
  return {
    port,
    ...terminal,
    stop: () => stopListening(server, switchOff),
  };
}

export type CardTerminal = Awaited<ReturnType<typeof startCardTerminal>>;

const lastAnswers = new WeakMap<TerminalLine, Uint8Array>();

const send = (socket: TerminalLine, bytes: Uint8Array) => void (socket.writable && socket.write(bytes));

function answer(socket: TerminalLine, message: string, garbled = false): void {
  const frame = buildFrame(asciiBytes(message));
  lastAnswers.set(socket, frame);
  send(socket, garbled ? Uint8Array.of(...frame.subarray(0, -1), frame.at(-1)! ^ 1) : frame);
}

function acknowledged(socket: TerminalLine, message: string): void {
  send(socket, ACK_FRAME);
  answer(socket, message);
}

function repeat(socket: TerminalLine): void {
  const frame = lastAnswers.get(socket);
  if (frame) send(socket, frame);
}

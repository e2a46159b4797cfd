import { EventEmitter } from 'node:events';
import type { TerminalLine } from '../../devices/card-terminal/card-terminal';
import { readRequest } from '../../devices/card-terminal/messages';
import type { CardTerminalConnection } from '../../../src/card/terminal/connect-over-tcp';
import { readAscii } from '../../../src/card/terminal/protocol/ascii';
import { FrameReader } from '../../../src/card/terminal/protocol/frame-reader';
import { HOUSE_CLOCK, type Actor, type Timeline } from '../clockwork/timeline';

/** Bytes of one connection all take as long, so that none overtakes another. */
const ON_THE_WAY_MS = 4;

interface Ends {
  till: Actor;
  terminal: Actor & { device: { connected(line: TerminalLine): void } };
  /** The charge that the till sends with what it writes now, the first time. */
  sentCharge(): string | null;
  /** It has arrived. */
  noteCharge(txId: string): void;
}

/** While a charge is on its way, the till may ask how the one before has ended. */
const isCharge = (bytes: Uint8Array): boolean =>
  new FrameReader()
    .push(bytes)
    .some((event) => event.kind === 'frame' && readRequest(readAscii(event.payload))?.kind === 'payment');

export type OpenLine = ReturnType<typeof connectInMemory>;

/** A connection between a till and a card terminal, as the network of the house would carry it. */
export function connectInMemory(timeline: Timeline, { till, terminal, sentCharge, noteCharge }: Ends) {
  const heard = new EventEmitter();
  let isOpen = true;
  let receive = (_bytes: Uint8Array) => {};
  let tellEnd = (_error: Error | null) => {};
  const toTerminal = (run: () => void) => void timeline.after(ON_THE_WAY_MS, terminal, run);
  const toTill = (run: () => void) => void timeline.after(ON_THE_WAY_MS, till, run);

  function hangUp(error: Error | null): void {
    if (!isOpen) return;
    isOpen = false;
    toTerminal(() => heard.emit('close'));
    toTill(() => tellEnd(error));
  }

  const atTerminal: TerminalLine = {
    get writable() {
      return isOpen;
    },
    write: (bytes) => toTill(() => receive(bytes)),
    destroy: () => hangUp(null),
    resetAndDestroy: () => hangUp(new Error('connessione interrotta')),
    on: (event: string, hear: (bytes: Uint8Array) => void) => heard.on(event, hear),
  };
  const connection: CardTerminalConnection = {
    write(bytes) {
      const charge = isCharge(bytes) ? sentCharge() : null;
      toTerminal(() => {
        if (!isOpen) return;
        if (charge) noteCharge(charge);
        heard.emit('data', bytes);
      });
    },
    onData: (handler) => void (receive = handler),
    onClose: (handler) => void (tellEnd = handler),
    close: () => hangUp(null),
  };
  toTerminal(() => terminal.device.connected(atTerminal));

  return {
    till,
    connection,
    isOpen: () => isOpen,
    /** What the till's process still holds of it goes too. */
    breakOff(): void {
      hangUp(null);
      timeline.after(0, HOUSE_CLOCK, () => tellEnd(new Error('cassa spenta')));
    },
  };
}

import { createCardTerminal } from '../../devices/card-terminal/card-terminal';
import type { CardPlan, GuestAct } from '../../devices/card-terminal/plan';
import type { CardTerminalDeps } from '../../../src/card/terminal/connect-over-tcp';
import type { Dice } from '../clockwork/dice';
import { SECOND, type Actor, type Timeline } from '../clockwork/timeline';
import { connectInMemory, type OpenLine } from './line-to-terminal';

/** A card terminal of the house, with what it was asked for. */
export interface HouseTerminal extends Actor {
  device: ReturnType<typeof createCardTerminal>;
  /** By the tills' charges: the place in its journal of the payment that they became, or null where it was busy. */
  slips: Map<string, number | null>;
  /** So much of its journal is of earlier evenings, which the tills may have forgotten. */
  oldEntries: number;
}

export type CardCorner = ReturnType<typeof createCardCorner>;

const SURPRISES = ['cut', 'garbled', 'nothing', 'only_ack', 'unclear', 'unclear_without_stan'] as const;

/** Most guests pay within a minute. Some have forgotten their PIN, and sometimes the till doesn't hear how it ended. */
function someGuest(dice: Dice): CardPlan {
  const ends = dice.falls(0.85) ? 'approved' : dice.oneOf(['canceled', 'declined'] as const);
  const afterMs = dice.between(3, dice.falls(0.05) ? 150 : 60) * SECOND;
  return { ends, afterMs, says: dice.falls(0.15) ? dice.oneOf(SURPRISES) : undefined };
}

/** `chargeSentBy` tells which charge a till is sending at this moment. */
export function createCardCorner(
  timeline: Timeline,
  dice: Dice,
  hosts: Record<string, string>,
  chargeSentBy: (till: Actor) => string | null,
) {
  const terminals = new Map(
    Object.entries(hosts).map(([host, tid]): [string, HouseTerminal] => {
      const device = createCardTerminal({ name: host, tid, now: timeline.now, guest: () => someGuest(dice) });
      return [host, { name: host, clockOffMs: 0, device, slips: new Map(), oldEntries: 0 }];
    }),
  );
  const lines = new Set<OpenLine>();

  /** The terminal begins with it, unless it still has another guest. */
  function noteCharge({ device, slips }: HouseTerminal, txId: string): void {
    const next = device.journal.length;
    slips.set(txId, [...slips.values()].includes(next) ? null : next);
  }

  const connect: CardTerminalDeps['connect'] = (host, _port, timeoutMs) =>
    new Promise((resolve, reject) => {
      const till = timeline.acting();
      const terminal = terminals.get(host)!;
      if (dice.falls(0.03)) {
        timeline.after(timeoutMs, till, () => reject(new Error(`nessuna connessione con ${host}`)));
        return;
      }
      timeline.after(dice.between(2, 200), till, () => {
        const sentCharge = () => {
          const txId = chargeSentBy(till);
          return txId !== null && !terminal.slips.has(txId) ? txId : null;
        };
        const arrived = (txId: string) => noteCharge(terminal, txId);
        const line = connectInMemory(timeline, { till, terminal, sentCharge, noteCharge: arrived });
        lines.add(line);
        resolve(line.connection);
      });
    });

  return {
    terminals: [...terminals.values()],
    connect,

    turnPage(): void {
      for (const terminal of terminals.values()) terminal.oldEntries = terminal.device.journal.length;
    },

    /** The till is dark. */
    breakOff(till: Actor): void {
      for (const line of lines) {
        if (line.till === till) line.breakOff();
        if (!line.isOpen()) lines.delete(line);
      }
    },

    /** What stands on the terminal's receipt, for whoever looks; null while the guest is still there. */
    readSlip(txId: string): GuestAct | null {
      const terminal = [...terminals.values()].find(({ slips }) => slips.has(txId));
      const place = terminal?.slips.get(txId) ?? null;
      if (place === null) return 'canceled';
      return terminal!.device.journal[place]?.ends ?? null;
    },
  };
}

/*
 * Answers the commands that ask for the printer's condition and changes nothing. readingOf
 * recognises the command, looks its number up in INFO or DATA_ITEMS and has that entry format one
 * line from memory and state; LEGGI NF=100 brings back a list of counters and VAT rates instead.
 */
import { houseWall } from '../../../src/domain/time/house-zone';
import { digits } from '../digits';
import type { DitronBody } from './ditron-body';
import { WecRefusal } from './wec-refusal';

/** "05-03-2026 23:10". */
function clockText(instant: number): string {
  const [day, time] = houseWall(instant).toISOString().split('T') as [string, string];
  return `${day.split('-').reverse().join('-')} ${time.slice(0, 5)}`;
}

/**
 * Code 10 joins the number of the next closure to the day's document count: 41 closures and 7
 * documents give 00420007. In code 4 only the fourteenth value varies, 0 while the day is open.
 */
const INFO: Record<string, (printer: DitronBody) => string> = {
  1: ({ memory }) => memory.serialNumber,
  3: () => '4.02',
  4: ({ memory }) => [...Array.from({ length: 13 }, () => 'x'), memory.day.isOpen ? '0' : '1', 'x'].join(','),
  10: ({ memory }) => digits(memory.closures + 1, 4) + digits(memory.day.documents.length, 4),
  12: ({ memory, state }) => clockText(memory.lastZReport?.at ?? state.sealedAt),
  19: ({ state }) => String(state.service),
  20: () => '0',
  21: () => '0',
  1371: ({ state }) => `${state.flags.toString(16)};`,
};

const entriesOf = ({ memory: { day }, state }: DitronBody) => [
  '# contatori',
  `2,${day.totalCents} # totale lordo`,
  `3 , ${day.documents.length}`,
  ...state.vatRates.map((rate, index) => `${901 + index},${rate}.00`),
];

/**
 * 93 and 512 tell the same fact in opposite ways: with isDigital set, 93 is 0 and 512 is 1.
 */
const DATA_ITEMS: Record<string, (printer: DitronBody) => string> = {
  93: ({ state }) => (state.isDigital ? '0' : '1'),
  512: ({ state }) => (state.isDigital ? '1' : '0'),
  515: () => '0',
};

/** The lines that a reading command brings back; null for any other command. */
export function readingOf(printer: DitronBody, command: string): string[] | null {
  if (command === 'LEGGI NF=100') return entriesOf(printer);
  const [, info, item] = /^(?:INFO CODICE=(\d+)|DIRECTIO CMD=498,DATA='DATAITEMINTERNAL=(\d+);')$/.exec(command) ?? [];
  const read = info === undefined ? DATA_ITEMS[item ?? ''] : INFO[info];
  // A known form with an unknown number is refused here; other commands get null, so that runBatch
  // can try them elsewhere.
  if (!read && (info ?? item) !== undefined) throw new WecRefusal('comando sconosciuto');
  return read ? [read(printer)] : null;
}

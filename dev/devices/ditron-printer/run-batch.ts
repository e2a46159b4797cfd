/*
 * Carries out a batch of text commands in order, on one document that lives as long as the batch.
 * Each command is tried as a reading, then as a key of the receipt, then against COMMANDS, and is
 * refused if none knows it. CHIUS and DOCANNULLO reach the fiscal memory through print. A refusal
 * is thrown and ends the batch, but what earlier commands did stays done.
 */
import { drawDocument } from '../fiscal-printer/draw-document';
import type { FiscalDocument } from '../fiscal-printer/fiscal-memory';
import type { DitronBody } from './ditron-body';
import { emptyDocument, press, type OpenDocument } from './open-document';
import { readingOf } from './readings';
import { WecRefusal } from './wec-refusal';

/** Nothing prints with one of these: paper out, cover open. */
const NO_PAPER = (1 << 16) | (1 << 17);

/**
 * issue comes as a function so that the paper can be checked first: without paper nothing enters
 * the memory.
 */
function print({ memory, state, show }: DitronBody, issue: () => FiscalDocument): void {
  if ((state.flags & NO_PAPER) !== 0) throw new WecRefusal('carta assente');
  const document = issue();
  show?.(drawDocument(document, memory.serialNumber));
}

type Run = (printer: DitronBody, document: OpenDocument, parts: string[]) => void;

const COMMANDS: readonly (readonly [RegExp, Run])[] = [
  // Whatever was being keyed in is gone.
  [/^CLEAR$/, (_printer, document) => void Object.assign(document, emptyDocument())],
  [/^(RESPRN|CHIAVE (REG|X)|SETP ABORTFILE=SI|PROG|INP (TERM|NUM)=[\w, =]+)$/, () => {}],
  [
    /^CHIUS T=(1|3|4|5|13|14)$/,
    (printer, document, [type]) => {
      // asked belongs to the keying and is no part of a receipt.
      const { asked: _asked, ...receipt } = document;
      if (receipt.items.length === 0) throw new WecRefusal('scontrino vuoto');
      // CHIUS brings no amount, so the payment is exactly the total.
      const payment = { description: `T${type}`, type: Number(type), amountCents: receipt.totalCents };
      print(printer, () => printer.memory.issue({ ...receipt, payment }));
      // Emptied in place because runBatch holds the same object, and only after print has
      // succeeded.
      Object.assign(document, emptyDocument());
    },
  ],
  [
    /^DOCANNULLO NUMSCO=(\d{4}), ZNUMBER=(\d{4}), DATASCO=(\d{4})(\d\d), MATR='([^']+)', AUTOMATICO$/,
    (printer, _document, [number, z, dayAndMonth, year, serialNumber = '']) => {
      // 0503 and 26 become 05032026.
      const voided = { number: Number(number), zNumber: Number(z), date: `${dayAndMonth}20${year}`, serialNumber };
      print(printer, () => printer.memory.void(voided));
    },
  ],
  [/^azzgio tipo=2$/, ({ memory }) => void memory.close()],
  [
    /^PIVA NR=([1-8]), ALIQ=(\d{1,2})$/,
    ({ state }, _document, [slot, rate]) => {
      state.vatRates[Number(slot) - 1] = Number(rate);
    },
  ],
  [
    /^PREP NR=(\d+), DES='([^']*)', IVA=([1-8])$/,
    ({ state }, _document, [number, name = '']) => {
      state.departments.set(Number(number), name);
    },
  ],
  [
    /^DIRECTIO CMD=499,DATA='DATAITEMINTERNAL=93;VALUE=([01]);'$/,
    ({ state }, _document, [value]) => {
      // 0 turns it on, the same way round as reading 93 tells it.
      state.isDigital = value === '0';
    },
  ],
];

/**
 * Goes by how a command begins, so a CHIUS with an unknown type counts as well.
 */
export const printsSomething = (commands: readonly string[]): boolean =>
  commands.some((command) => /^(CHIUS|DOCANNULLO|azzgio)/.test(command));

/** Runs a batch and answers the lines that its readings bring back. */
export function runBatch(printer: DitronBody, commands: readonly string[]): string[] {
  const document = emptyDocument();
  // Looked at before the first command runs, so the batch is refused as a whole.
  if (commands.includes('PROG') && printer.memory.day.isOpen) throw new WecRefusal('giornata aperta');
  return commands.flatMap((command) => {
    const lines = readingOf(printer, command);
    if (lines) return lines;
    // Has to come before COMMANDS: INP TERM=61 also fits a row there that does nothing, and its
    // field would never be picked.
    if (press(document, command)) return [];
    const [shape, run] = COMMANDS.find(([known]) => known.test(command)) ?? [];
    if (!shape || !run) throw new WecRefusal(`comando sconosciuto: ${command}`);
    run(printer, document, shape.exec(command)!.slice(1));
    return [];
  });
}

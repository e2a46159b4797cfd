import { decodeEscPos, type Sheet } from '../../devices/ticket-printer/decode-escpos';

const textOf = ({ lines }: Sheet) => lines.map(({ pieces }) => pieces.map(({ text }) => text).join('')).join('\n');

/** The cook cooks nothing of the others: they know these dishes already, or the sheet is a guest's copy. */
const isOfNewDishes = (text: string) => !/RISTAMPA|CORREZIONE|Vai con|TOTALE/.test(text);

export type KitchenPaper = ReturnType<typeof layOutPaper>;

/** What has come out of the kitchen's printers, as the cooks have it. */
export function layOutPaper() {
  const sheets: { printerId: string; text: string; from: string; at: number; isRepeated: boolean }[] = [];
  const left = new Set<string>();
  return {
    takeSheets(printerId: string, data: Uint8Array, from: string, at: number): void {
      for (const text of decodeEscPos(data).map(textOf)) {
        if (isOfNewDishes(text)) sheets.push({ printerId, text, from, at, isRepeated: false });
      }
    },

    /**
     * The till has died, perhaps before it could note what has just come out: it prints that once more, since nobody may
     * wait for nothing. The cooks see that it is the same.
     */
    expectAgain(from: string, at: number): void {
      for (const sheet of sheets) if (sheet.from === from && sheet.at === at) sheet.isRepeated = true;
    },

    /**
     * Another till is the hub now, and prints the dishes that the one before hasn't told the cloud about, in case nobody
     * cooks them. Each of the two may have printed them.
     */
    leaveToNextHub: (dishes: readonly string[]) => dishes.forEach((dish) => left.add(dish)),

    /** How often a dish was ordered at the printer that has it most often. Some dishes are for several departments. */
    timesOrdered(name: string): number {
      const ordering = sheets.filter(({ text }) => text.includes(name));
      const times = Map.groupBy(
        ordering.filter(({ isRepeated }) => !isRepeated),
        ({ printerId, from }) => (left.has(name) ? `${printerId} ${from}` : printerId),
      );
      return Math.max(Math.min(1, ordering.length), ...Array.from(times.values(), ({ length }) => length));
    },
  };
}

import { decodeEscPos, type Sheet } from '../../devices/ticket-printer/decode-escpos';

const textOf = ({ lines }: Sheet) => lines.map(({ pieces }) => pieces.map(({ text }) => text).join('')).join('\n');

/** The cook cooks nothing of the others: they know these dishes already, or the sheet is a guest's copy. */
const isOfNewDishes = (text: string) => !/RISTAMPA|CORREZIONE|Vai con|TOTALE/.test(text);

export type KitchenPaper = ReturnType<typeof layOutPaper>;

/** What has come out of the kitchen's printers, as the cooks have it. */
export function layOutPaper() {
  const sheets: { printerId: string; text: string }[] = [];
  return {
    takeSheets(printerId: string, data: Uint8Array): void {
      for (const text of decodeEscPos(data).map(textOf)) {
        if (isOfNewDishes(text)) sheets.push({ printerId, text });
      }
    },

    /** How often a dish was ordered at the printer that has it most often. Some dishes are for several departments. */
    timesOrdered(name: string): number {
      const times = new Map<string, number>();
      for (const { printerId, text } of sheets) {
        if (text.includes(name)) times.set(printerId, (times.get(printerId) ?? 0) + 1);
      }
      return Math.max(0, ...times.values());
    },
  };
}

/** How wide the letters of a heavy print are, in parts of its size. All others are of the usual width. */
const LETTER_WIDTHS: readonly [letters: RegExp, width: number][] = [
  [/[ijlI.,’']/, 0.3],
  [/[frt()-]/, 0.4],
  [/[mwMW]/, 0.9],
  [/[A-ZÀ-Ý]/, 0.7],
];
const USUAL_WIDTH = 0.62;

const widthOf = (word: string): number =>
  [...word].reduce(
    (sum, letter) => sum + (LETTER_WIDTHS.find(([letters]) => letters.test(letter))?.[1] ?? USUAL_WIDTH),
    0,
  );

/**
 * The smaller size at which a name's longest word fits into a line, such as «Sacripantina» on a phone. Undefined for a name
 * that fits as it is.
 */
export const smallerNameSize = (name: string, usualSize: number, lineWidth: number): number | undefined =>
  smallerSize(Math.max(...name.split(/\s+/).map(widthOf)), usualSize, lineWidth);

/** The same for a label that has one line for all its words. */
export const smallerLabelSize = (label: string, usualSize: number, lineWidth: number): number | undefined =>
  smallerSize(widthOf(label), usualSize, lineWidth);

function smallerSize(width: number, usualSize: number, lineWidth: number): number | undefined {
  // Letters are drawn on whole pixels: a size that fits to a hair cuts the last one.
  const size = Math.floor((2 * lineWidth) / width) / 2;
  return size < usualSize ? size : undefined;
}

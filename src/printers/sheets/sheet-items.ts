import type { EscPosEncoder } from '../escpos/encoder';
import { printBig, setLetters } from './letters';
import type { RoutedItem } from './route-items';

export function printTicketItems(encoder: EscPosEncoder, items: readonly RoutedItem[], lineWidth: number): void {
  for (const item of items) {
    if (item.courseMarker) printCourseMarker(encoder, item.name, lineWidth);
    else printDish(encoder, item);
  }
}

function printDish(encoder: EscPosEncoder, { name, quantity, note, main, modifiers }: RoutedItem): void {
  const letters = main ? 'big' : 'normal';
  setLetters(encoder, letters).line(`${quantity}  ${name}`, { indent: '   ' });
  for (const modifier of modifiers) {
    const isBig = main || modifier.main;
    // Two big spaces reach a little further than the small letters of the dish above.
    const indent = isBig && !main ? '  ' : '   ';
    setLetters(encoder, isBig ? 'big' : 'normal');
    for (let unit = 0; unit < Math.max(1, modifier.quantity); unit++) encoder.line(indent + modifier.name, { indent });
  }
  setLetters(encoder, letters).bold(false);
  if (note) encoder.line(`   * ${note}`, { indent: '     ' });
  setLetters(encoder, 'normal');
}

function printCourseMarker(encoder: EscPosEncoder, name: string, lineWidth: number): void {
  const label = ` ${name.trim() || 'Segue'} `;
  const dashes = '-'.repeat(Math.max(0, Math.floor((lineWidth / 2 - label.length) / 2)));
  encoder.newline().align('center');
  printBig(encoder, dashes + label + dashes)
    .align('left')
    .newline();
}

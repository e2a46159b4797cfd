import type { EscPosEncoder } from '../escpos/encoder';

/** Big letters are legible from across the kitchen. */
export function setLetters(encoder: EscPosEncoder, letters: 'normal' | 'big'): EscPosEncoder {
  const scale = letters === 'big' ? 2 : 1;
  return encoder.size(scale, scale).bold(letters === 'big');
}

export const printBig = (encoder: EscPosEncoder, line: string): EscPosEncoder =>
  setLetters(setLetters(encoder, 'big').line(line), 'normal');

export const printTall = (encoder: EscPosEncoder, line: string): EscPosEncoder => encoder.size(1, 2).line(line).size();

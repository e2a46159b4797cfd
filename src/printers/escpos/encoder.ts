import { toAscii } from './to-ascii';
import { wrapText } from './wrap-text';

const [ESC, FS, GS] = [0x1b, 0x1c, 0x1d];

const ALIGNMENTS = { left: 0, center: 1, right: 2 };
const ERROR_LEVELS = { l: '0', m: '1', q: '2', h: '3' };

interface QrOptions {
  /** Of one module, 1 to 8. */
  size?: number;
  errorLevel?: keyof typeof ERROR_LEVELS;
  /** Null for printers that choke on the choice of a model. */
  model?: 2 | null;
}

/** Writes one sheet for a ticket printer. */
export interface EscPosEncoder {
  initialize(): EscPosEncoder;
  align(side: keyof typeof ALIGNMENTS): EscPosEncoder;
  bold(on?: boolean): EscPosEncoder;
  /** White on black. */
  invert(on?: boolean): EscPosEncoder;
  /** Times the normal size, 1 to 8. */
  size(width?: number, height?: number): EscPosEncoder;
  /** Neither wraps nor ends the line. */
  text(text: string): EscPosEncoder;
  /** Wraps to the paper; `indent` begins what goes on below. */
  line(text?: string, options?: { indent?: string }): EscPosEncoder;
  newline(count?: number): EscPosEncoder;
  rule(character?: string): EscPosEncoder;
  qrCode(data: string, options?: QrOptions): EscPosEncoder;
  cut(): EscPosEncoder;
  raw(bytes: Iterable<number>): EscPosEncoder;
  bytes(): Uint8Array;
}

/** `lineWidth` counts characters of normal size. */
export function createEscPosEncoder({ lineWidth }: { lineWidth: number }): EscPosEncoder {
  const written: number[] = [];
  let characterWidth = 1;

  const charactersPerLine = () => Math.max(1, Math.floor(lineWidth / characterWidth));

  function write(...parts: (number | string)[]): EscPosEncoder {
    for (const part of parts) {
      if (typeof part === 'number') written.push(part);
      else for (let at = 0; at < part.length; at++) written.push(part.charCodeAt(at));
    }
    return encoder;
  }

  function writeQrCommand(name: string, parameters: string): EscPosEncoder {
    const length = parameters.length + 2;
    return write(GS, '(k', length & 0xff, length >> 8, '1', name, parameters);
  }

  const encoder: EscPosEncoder = {
    initialize() {
      characterWidth = 1;
      // Some printers wake up in Chinese, or in their small font.
      return write(ESC, '@', FS, '.', ESC, 'M', 0);
    },
    align: (side) => write(ESC, 'a', ALIGNMENTS[side]),
    bold: (on = true) => write(ESC, 'E', on ? 1 : 0),
    invert: (on = true) => write(GS, 'B', on ? 1 : 0),
    size(width = 1, height = 1) {
      characterWidth = upToEight(width);
      return write(GS, '!', (characterWidth - 1) * 16 + upToEight(height) - 1);
    },
    text: (text) => write(toAscii(text)),
    line(text = '', { indent = '' } = {}) {
      const paragraphs = text.split(/\r?\n/).map((paragraph, at) => toAscii(at > 0 ? indent + paragraph : paragraph));
      const lines = paragraphs.flatMap((paragraph) => wrapText(paragraph, charactersPerLine(), indent));
      return write(...lines.map((line) => `${line}\n`));
    },
    newline: (count = 1) => write('\n'.repeat(count)),
    rule: (character = '-') => encoder.text(character.repeat(charactersPerLine())).newline(),
    qrCode(data, { size = 6, errorLevel = 'm', model = 2 } = {}) {
      if (model !== null) writeQrCommand('A', '2\0');
      writeQrCommand('C', String.fromCharCode(upToEight(size)));
      writeQrCommand('E', ERROR_LEVELS[errorLevel]);
      writeQrCommand('P', `0${toAscii(data)}`);
      return writeQrCommand('Q', '0');
    },
    // The blade stands above the last lines.
    cut: () => write('\n'.repeat(4), GS, 'V', 1),
    raw: (bytes) => write(...bytes),
    bytes: () => Uint8Array.from(written),
  };
  return encoder;
}

const upToEight = (factor: number) => Math.min(8, Math.max(1, Math.floor(factor)));

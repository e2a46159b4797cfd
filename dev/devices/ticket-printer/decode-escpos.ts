export interface Style {
  width: number;
  height: number;
  bold: boolean;
  inverted: boolean;
}

export interface PrintedLine {
  align: 'left' | 'center' | 'right';
  pieces: { text: string; style: Style }[];
}

/** What comes out between two cuts. */
export interface Sheet {
  lines: PrintedLine[];
  drawerOpened: boolean;
}

const PLAIN: Style = { width: 1, height: 1, bold: false, inverted: false };
const ALIGNMENTS = ['left', 'center', 'right'] as const;

const [LF, ESC, FS, GS] = [0x0a, 0x1b, 0x1c, 0x1d];
/** What stands on the paper for bytes that the printer doesn't understand. */
const GARBAGE = '▒';

class Paper {
  readonly sheets: Sheet[] = [];
  style = PLAIN;
  align: PrintedLine['align'] = 'left';
  qrData = '';
  private sheet: Sheet = { lines: [], drawerOpened: false };
  private pieces: PrintedLine['pieces'] = [];

  print(text: string): void {
    const last = this.pieces.at(-1);
    if (last?.style === this.style) last.text += text;
    else this.pieces.push({ text, style: this.style });
  }

  feed(): void {
    this.sheet.lines.push({ align: this.align, pieces: this.pieces });
    this.pieces = [];
  }

  openDrawer(): void {
    this.sheet.drawerOpened = true;
  }

  cut(): void {
    if (this.pieces.length > 0) this.feed();
    if (this.sheet.lines.length > 0 || this.sheet.drawerOpened) this.sheets.push(this.sheet);
    this.sheet = { lines: [], drawerOpened: false };
  }
}

interface Command {
  begins: readonly [number, number];
  /** How many bytes follow. */
  takes: number;
  run(paper: Paper, value: number): void;
}

const COMMANDS: readonly Command[] = [
  {
    begins: [ESC, 0x40],
    takes: 0,
    run(paper) {
      paper.style = PLAIN;
      paper.align = 'left';
    },
  },
  // Kanji off and font A: this printer has nothing else.
  { begins: [FS, 0x2e], takes: 0, run() {} },
  { begins: [ESC, 0x4d], takes: 1, run() {} },
  { begins: [ESC, 0x61], takes: 1, run: (paper, value) => void (paper.align = ALIGNMENTS[value] ?? paper.align) },
  { begins: [ESC, 0x45], takes: 1, run: (paper, value) => void (paper.style = { ...paper.style, bold: value === 1 }) },
  {
    begins: [GS, 0x42],
    takes: 1,
    run: (paper, value) => void (paper.style = { ...paper.style, inverted: value === 1 }),
  },
  {
    begins: [GS, 0x21],
    takes: 1,
    run: (paper, value) => void (paper.style = { ...paper.style, width: (value >> 4) + 1, height: (value & 7) + 1 }),
  },
  { begins: [ESC, 0x70], takes: 3, run: (paper) => paper.openDrawer() },
  { begins: [GS, 0x56], takes: 1, run: (paper) => paper.cut() },
];

/** Everything that a connection brought, as sheets of paper. */
export function decodeEscPos(bytes: Uint8Array): Sheet[] {
  const paper = new Paper();
  let at = 0;
  while (at < bytes.length) {
    const byte = bytes[at]!;
    const command = COMMANDS.find(({ begins }) => begins[0] === byte && begins[1] === bytes[at + 1]);
    if (command) {
      command.run(paper, bytes[at + 2]!);
      at += 2 + command.takes;
    } else if (byte === GS && bytes[at + 1] === 0x28 && bytes[at + 2] === 0x6b) {
      const length = bytes[at + 3]! + bytes[at + 4]! * 256;
      runQrCommand(paper, bytes.subarray(at + 5, at + 5 + length));
      at += 5 + length;
    } else {
      if (byte === LF) paper.feed();
      else paper.print(byte >= 0x20 && byte <= 0x7e ? String.fromCharCode(byte) : GARBAGE);
      at++;
    }
  }
  paper.cut();
  return paper.sheets;
}

function runQrCommand(paper: Paper, parameters: Uint8Array): void {
  const [, name] = parameters;
  if (name === 0x50) paper.qrData = String.fromCharCode(...parameters.subarray(3));
  if (name === 0x51) paper.print(`[QR ${paper.qrData}]`);
}

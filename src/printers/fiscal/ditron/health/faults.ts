/** What the flags of the printer's state mean. */
export const FLAG = {
  busy: 1 << 5,
  paperLow: 1 << 15,
  paperOut: 1 << 16,
  coverOpen: 1 << 17,
  closed: 1 << 21,
} as const;

const FAULTS: readonly (readonly [flag: number, text: string])[] = [
  [1 << 4, 'chiede un MAC (azzeramento delle memorie): serve il tecnico'],
  [1 << 10, 'taglierina aperta'],
  [1 << 11, 'taglierina guasta'],
  [1 << 12, 'orologio interno guasto'],
  [1 << 14, 'stampante in errore o guasta'],
  [1 << 18, 'memoria guasta'],
  [1 << 19, 'errore non recuperabile'],
  [1 << 22, "troppe chiusure Z non trasmesse all'Agenzia delle Entrate"],
  [1 << 23, 'errore del giornale elettronico'],
  [1 << 24, 'errore della memoria fiscale'],
];

const ANY_FAULT = FAULTS.reduce((flags, [flag]) => flags | flag, 0);

export const faultsIn = (flags: number): number => flags & ANY_FAULT;

export const faultTexts = (flags: number): string[] =>
  FAULTS.filter(([flag]) => (flags & flag) !== 0).map(([, text]) => text);

/** Null when the answer can't be read. */
export function flagsIn(answer: string | undefined): number | null {
  const digits = /^\s*(?:0x)?([0-9a-f]{1,8});/i.exec(answer ?? '')?.[1];
  return digits === undefined ? null : parseInt(digits, 16);
}

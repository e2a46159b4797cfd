/** What the fields of an electronic invoice hold, in characters of Latin-1. */
export const FATTURA_PA_MAX_LENGTH = {
  denominazione: 80,
  nome: 60,
  cognome: 60,
  titolo: 10,
  indirizzo: 60,
  numeroCivico: 8,
  comune: 60,
  descrizione: 1000,
  causale: 200,
  unitaMisura: 10,
  idCodice: 28,
} as const;

/** Characters that word processors and phone keyboards put in, and how Latin-1 writes them. */
const WRITTEN_AS = new Map(
  [
    ['\u2010\u2011\u2012\u2013\u2014\u2015\u2212\u2022\u00b7\u2043', '-'],
    ['\u2018\u2019\u201a\u201b\u2032', "'"],
    ['\u201c\u201d\u201e\u201f\u2033', '"'],
    ['\u2026', '...'],
    ['\u20ac', 'EUR'],
    ['\u2122', '(TM)'],
    ['\u00a0\u2009\u202f', ' '],
  ].flatMap(([characters, latin1]) => Array.from(characters, (character) => [character, latin1] as const)),
);
const BEYOND_LATIN_1 = /[\u0100-\u{10ffff}]/u;

export const toLatin1 = (text: string) => Array.from(text.normalize('NFC'), (one) => latin1Of(one) ?? '?').join('');

export const latin1Unrepresentable = (text: string): string[] => [
  ...new Set(Array.from(text.normalize('NFC')).filter((character) => latin1Of(character) === null)),
];

/** An accent that Latin-1 lacks is left out: ź becomes z. */
function latin1Of(character: string): string | null {
  const latin1 = WRITTEN_AS.get(character);
  if (latin1) return latin1;
  if (!BEYOND_LATIN_1.test(character)) return character;
  const plain = character.normalize('NFD').replace(/\p{M}/gu, '');
  return plain === '' || BEYOND_LATIN_1.test(plain) ? null : plain;
}

export function splitFatturaPaText(text: string, size: number): string[] {
  if (!(Number.isInteger(size) && size >= 1)) throw new RangeError('size must be an integer >= 1');
  const latin1 = toLatin1(text);
  return Array.from({ length: Math.ceil(latin1.length / size) }, (_, piece) =>
    latin1.slice(piece * size, (piece + 1) * size),
  );
}

/** Cuts what an invoice can't hold, and leaves the rest as it was typed. */
export function clampToFatturaPaLimit(text: string, max: number): string {
  if (toLatin1(text).length <= max) return text;
  let kept = '';
  let length = 0;
  for (const character of text.normalize('NFC')) {
    length += toLatin1(character).length;
    if (length > max) break;
    kept += character;
  }
  return kept;
}

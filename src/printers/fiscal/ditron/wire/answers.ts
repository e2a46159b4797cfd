/** What a batch of reading commands brought back, one line each. */
export interface Answers {
  answers: string[];
  /** The line with which the printer stopped answering. */
  error: string | null;
  /** Lines that nobody asked for. */
  trailing: string[];
}

export const isError = (text: string): boolean => text.trimStart().startsWith('ERRORE');

const linesOf = (text: string): string[] =>
  text
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter((line) => line !== '');

export function expectedAnswers(text: string, count: number): Answers {
  const lines = linesOf(text);
  const stop = lines.slice(0, count).findIndex(isError);
  return stop === -1
    ? { answers: lines.slice(0, count), error: null, trailing: lines.slice(count) }
    : { answers: lines.slice(0, stop), error: lines[stop]!, trailing: [] };
}

/** The lines before the one with which the printer stopped answering. */
export function beforeError(text: string): { lines: string[]; error: string | null } {
  const { answers: lines, error } = expectedAnswers(text, Infinity);
  return { lines, error };
}

/** Null when the answer doesn't say. */
export function dayOpenIn(record: string | undefined): boolean | null {
  const state = record?.split(',')[13]?.trim();
  return state === '0' ? true : state === '1' ? false : null;
}

export interface DocumentReference {
  /** Of the current day; null on printers that only say the number of the document. */
  zNumber: number | null;
  documentNumber: number;
}

/** The printer's last document. Null for an answer that isn't whole: its digits would be taken for other numbers. */
export function documentReferenceIn(answer: string | undefined): DocumentReference | null {
  const [, z, number, alone] = /^(?:(\d{4})(\d{4})|(\d{1,4}))$/.exec(answer?.trim() ?? '') ?? [];
  if (z !== undefined) return { zNumber: Number(z), documentNumber: Number(number) };
  return alone === undefined ? null : { zNumber: null, documentNumber: Number(alone) };
}

/*
 * Checks matchBySequence with short strings in place of whole jobs and documents. Each case writes
 * both sides in a small notation, documentOf and jobOf expand them, and the verdicts are folded
 * back into one string for the comparison. Times all lie within one minute, so the cases differ in
 * order, amounts, kinds and seconds.
 */
import { expect, it } from 'vitest';
import { matchBySequence, type RtDocument } from './match-documents';
import type { RunnerJob } from './runner-job';

const at = (second: number) => new Date(Date.UTC(2026, 2, 5, 20, 0, second)).toISOString();

/** "12 750 +40": document 12 of 7.50, issued 40 seconds after eight; "v12" is a void of document 3. */
function documentOf(text: string): RtDocument {
  // Without the "+" part a document has no time: "1 750" gives issuedAt null, and the clock can't
  // help to place it.
  const [, kind, number, cents, second] = /^(v?)(\d+) (\d+)(?: \+(\d+))?$/.exec(text)!;
  return {
    number: Number(number),
    kind: kind ? 'void' : 'sale',
    voidOf: kind ? { zNumber: 12, number: 3 } : null,
    issuedAt: second === undefined ? null : at(Number(second)),
    fingerprint: { items: [], totalCents: Number(cents), method: 'card' },
  };
}

/** "a 750 +40": sale a of 7.50, sent 40 seconds after eight; "a #5 +40" is known to be document 5. */
function jobOf(text: string): RunnerJob {
  // A "!" after the id makes a void of document 3. "#5" makes a completed job, which
  // matchBySequence takes as an anchor; without "#" the job is needs_check and waits for a
  // verdict.
  const [, id, kind, number, cents, second] = /^(\w+?)(!?) (?:#(\d+)|(\d+)) \+(\d+)$/.exec(text)!;
  return {
    id: id!,
    printerId: 'rt',
    sentAt: at(Number(second)),
    printedAt: null,
    kind: kind ? 'void' : 'sale',
    status: number ? 'completed' : 'needs_check',
    fiscalNumber: number ? Number(number) : null,
    zRepNumber: number ? 12 : null,
    serverDiscarded: false,
    fingerprint: kind ? null : { items: [], totalCents: Number(cents ?? 0), method: 'card' },
    voidOf: kind ? { zNumber: 12, number: 3 } : null,
    amountCents: Number(cents ?? 0),
    amountKnown: true,
  };
}

interface Case {
  jobs: string[];
  documents: string[];
  /** "a=5" came out as document 5, "a=5?" most likely did, "a-" didn't come out. */
  verdicts: string;
}

it.each<[string, Case]>([
  ['one came out, one didn’t', { jobs: ['a 750 +1', 'b 900 +2'], documents: ['1 900'], verdicts: 'a- b=1' }],
  [
    'two alike, one on paper: the first, as far as anybody can tell',
    { jobs: ['a 750 +1', 'b 750 +2'], documents: ['1 750'], verdicts: 'a=1? b-' },
  ],
  [
    'the clock tells two alike apart',
    {
      jobs: ['x 100 +1', 'a 750 +10', 'b 750 +50', 'y 200 +55'],
      documents: ['1 100 +3', '2 750 +51', '3 200 +57'],
      verdicts: 'x=1 a- b=2? y=3',
    },
  ],
  [
    'a document belongs between its neighbours',
    { jobs: ['a 750 +1', 'k #2 +5', 'b 750 +9'], documents: ['3 750'], verdicts: 'a- b=3' },
  ],
  ['a document that fits nobody', { jobs: ['a 750 +1', 'b 900 +2'], documents: ['1 800'], verdicts: '' }],
  ['a void by the receipt it cancels', { jobs: ['v! 750 +1', 'a 900 +2'], documents: ['v1 750'], verdicts: 'v=1 a-' }],
  ['a void that nobody asked for', { jobs: ['a 900 +2'], documents: ['v1 750'], verdicts: '' }],
  ['a document beyond the last', { jobs: ['a 900 +2'], documents: ['9 900'], verdicts: 'a-' }],
])('%s', (_what, { jobs, documents, verdicts }) => {
  // The last document is 5, so number 9 in the final case lies outside the sequence and is
  // skipped, and sale a counts as not issued.
  const found = matchBySequence(jobs.map(jobOf), documents.map(documentOf), 5);
  const told = found.map((one) =>
    one.kind === 'emitted' ? `${one.id}=${one.number}${one.guess ? '?' : ''}` : `${one.id}-`,
  );
  // Verdicts keep the order of the jobs; an empty string means that no job got one.
  expect(told.join(' ')).toBe(verdicts);
});

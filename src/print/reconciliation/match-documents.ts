/*
 * Decides which doubtful jobs became which printer documents, relying on sales and documents
 * having the same order. Jobs with known numbers cut the sequence into segments, and within a
 * segment each document must find a sale with the same total and payment method. Voids are matched
 * apart, by the document they cancel. Matching runs twice: first without times, to estimate how
 * far the two clocks differ, then with that offset to choose between similar sales. A segment
 * whose documents don't fit gives no verdicts at all.
 */
import { isConfirmed, isInDoubt, type DocumentFingerprint, type DocumentNumber, type RunnerJob } from './runner-job';

/** A document as the printer itself has it. */
export interface RtDocument {
  number: number;
  kind: 'sale' | 'void';
  voidOf: DocumentNumber | null;
  issuedAt: string | null;
  fingerprint: DocumentFingerprint;
}

export type MatchVerdict =
  /** `guess`: another sale could have been this document as well. */
  { id: string; kind: 'emitted'; number: number; guess: boolean } | { id: string; kind: 'not_emitted' };

/** What lies between two documents that somebody is sure of: its sales and its documents keep the same order. */
interface SequenceSegment {
  jobs: RunnerJob[];
  docs: RtDocument[];
  /** A document in it belongs to nobody, so nothing in it is sure. */
  blocked: boolean;
}

const timeOf = (instant: string | null) => (instant === null ? -Infinity : Date.parse(instant));
/**
 * Compares instead of subtracting: two jobs without a time are both -Infinity, and their
 * difference would be NaN.
 */
const bySendTime = (a: RunnerJob, b: RunnerJob) => {
  const [before, after] = [timeOf(a.sentAt), timeOf(b.sentAt)];
  return before < after ? -1 : before > after ? 1 : 0;
};

/** Finds out which of the jobs in doubt the printer has issued. A job that can't be judged gets no verdict. */
export function matchBySequence(
  jobs: readonly RunnerJob[],
  documents: readonly RtDocument[],
  lastDoc: number,
): MatchVerdict[] {
  const verdicts = new Map<string, MatchVerdict>();
  const inOrder = [...jobs].sort(bySendTime);
  const confirmed = inOrder.filter(isConfirmed);
  // Document numbers are compared only within one zRepNumber, that of the confirmed job sent last.
  // With no confirmed job the callback doesn't run, so at(-1) is not read.
  const anchors = confirmed.filter(({ zRepNumber }) => zRepNumber === confirmed.at(-1)!.zRepNumber);
  // Each bound ends a segment. With an anchor at 2 and lastDoc 5 the bounds are 2 and 6: document
  // 1 falls into the first segment, document 3 into the second.
  const bounds = [...anchors.map(({ fiscalNumber }) => fiscalNumber), lastDoc + 1];
  const segments = bounds.map((): SequenceSegment => ({ jobs: [], docs: [], blocked: false }));

  const doubtful = inOrder.filter((job) => isInDoubt(job) && job.sentAt !== null);
  const voids = doubtful.filter(({ kind }) => kind === 'void');
  for (const sale of doubtful.filter(({ kind }) => kind === 'sale')) {
    // A sale sent after the last anchor gives -1, and at(-1) is then the last segment, where it
    // belongs.
    const next = anchors.findIndex(({ sentAt }) => timeOf(sentAt) > timeOf(sale.sentAt));
    segments.at(next)!.jobs.push(sale);
  }

  for (const document of [...documents].sort((a, b) => a.number - b.number)) {
    const { kind, number, voidOf } = document;
    const segment = segments[bounds.findIndex((bound) => bound > number)];
    if (!segment) continue;
    if (kind === 'sale') {
      segment.docs.push(document);
      continue;
    }
    // A void is taken out once matched, so two documents can't claim the same job; those left over
    // at the end were not issued.
    const at = voids.findIndex((job) => isSameDocument(job.voidOf, voidOf));
    const [found] = at === -1 ? [] : voids.splice(at, 1);
    if (found) verdicts.set(found.id, { id: found.id, kind: 'emitted', number, guess: false });
    else segment.blocked = true;
  }
  for (const { id } of voids) verdicts.set(id, { id, kind: 'not_emitted' });

  const offsetMs = clockOffsetOf(segments);
  for (const segment of segments) {
    const matched = matchSegment(segment, offsetMs);
    matched?.forEach((document, at) => {
      const { id } = segment.jobs[at]!;
      verdicts.set(
        id,
        document
          ? { id, kind: 'emitted', number: document.number, guess: isGuess(segment.jobs, matched, at) }
          : { id, kind: 'not_emitted' },
      );
    });
  }
  return jobs.flatMap(({ id }) => verdicts.get(id) ?? []);
}

const isSameDocument = (a: DocumentNumber | null, b: DocumentNumber | null) =>
  a !== null && b !== null && a.zNumber === b.zNumber && a.number === b.number;

/** How far the printer's clock is ahead of the till's, by the documents that can be told without it. */
function clockOffsetOf(segments: readonly SequenceSegment[]): number {
  // Sales without a document give -Infinity here and unreadable times NaN; the filter drops both.
  const differences = segments
    .flatMap((segment) =>
      (matchSegment(segment, null) ?? []).map(
        (document, at) => timeOf(document?.issuedAt ?? null) - timeOf(segment.jobs[at]!.sentAt),
      ),
    )
    .filter(Number.isFinite)
    .sort((a, b) => a - b);
  // The median keeps one wrong first match from shifting the clock. In the test with two alike,
  // the differences are 2, 2 and 41 seconds, so the offset is 2; document 2 is then 39 seconds
  // from sale a and 1 from sale b, and goes to b.
  return differences[Math.floor(differences.length / 2)] ?? 0;
}

type Matched = readonly (RtDocument | null)[];

/** The document of each of the segment's sales; null when the documents don't fit its sales. */
function matchSegment({ jobs, docs, blocked }: SequenceSegment, offsetMs: number | null): Matched | null {
  if (blocked) return null;
  const matched: (RtDocument | null)[] = jobs.map(() => null);
  let from = 0;
  for (const [at, document] of docs.entries()) {
    const rest = docs.slice(at + 1);
    // A sale is a candidate only if the documents after this one still find sales behind it;
    // otherwise an early choice could leave a later document with none.
    const candidates = jobs
      .map((_, place) => place)
      .filter((place) => place >= from && hasSameKey(jobs[place]!, document) && fits(rest, jobs, place + 1));
    const [first, ...later] = candidates;
    if (first === undefined) return null;
    // Equal items outweigh the clock. Among equals the nearest in time wins, and a tie keeps the
    // earlier sale.
    const chosen = later.reduce((best, place) => {
      const [isAlike, isBestAlike] = [place, best].map((one) => hasSameItems(jobs[one]!, document));
      if (isAlike !== isBestAlike) return isAlike ? place : best;
      const distance = (one: number) => distanceMs(document, jobs[one]!, offsetMs);
      return distance(place) < distance(best) ? place : best;
    }, first);
    matched[chosen] = document;
    from = chosen + 1;
  }
  return matched;
}

/** Whether every document finds a sale of its own, in order. */
function fits(docs: readonly RtDocument[], jobs: readonly RunnerJob[], from: number): boolean {
  // Taking the earliest possible sale for each document leaves the most room for the rest, so no
  // other choice needs trying.
  let next = from;
  for (const document of docs) {
    while (next < jobs.length && !hasSameKey(jobs[next]!, document)) next++;
    if (next++ >= jobs.length) return false;
  }
  return true;
}

function distanceMs({ issuedAt }: RtDocument, { sentAt }: RunnerJob, offsetMs: number | null): number {
  // Without a time or an offset all candidates are equally far, and the first one stays chosen.
  if (issuedAt === null || offsetMs === null) return 0;
  const distance = Math.abs(timeOf(issuedAt) - offsetMs - timeOf(sentAt));
  return Number.isNaN(distance) ? Infinity : distance;
}

/**
 * A match is a guess if a sale directly beside it has the same content and no document, or if the
 * document's items differ from the sale's.
 */
function isGuess(jobs: readonly RunnerJob[], matched: Matched, at: number): boolean {
  const job = jobs[at]!;
  const couldBeIt = (place: number) => {
    const other = jobs[place];
    return other !== undefined && matched[place] === null && isSameSale(other.fingerprint, job.fingerprint);
  };
  return couldBeIt(at - 1) || couldBeIt(at + 1) || !hasSameItems(job, matched[at]!);
}

type Fingerprint = DocumentFingerprint | null;

/**
 * Null equals nothing, not even null: a sale without a fingerprint can't be given a document.
 */
const isSameKey = (a: Fingerprint, b: Fingerprint) =>
  a !== null && b !== null && a.totalCents === b.totalCents && a.method === b.method;

const PRINTED_LENGTH = 38;
/**
 * Descriptions that differ just in case, spacing or beyond the 38th character count as equal.
 */
const asPrinted = (text: string) => text.toLowerCase().replace(/\s+/g, ' ').trim().slice(0, PRINTED_LENGTH);

const isSameList = (a: Fingerprint, b: Fingerprint) =>
  a !== null &&
  b !== null &&
  a.items.length === b.items.length &&
  a.items.every(({ description, quantity, amountCents }, at) => {
    const other = b.items[at]!;
    return (
      quantity === other.quantity &&
      amountCents === other.amountCents &&
      asPrinted(description) === asPrinted(other.description)
    );
  });

const isSameSale = (a: Fingerprint, b: Fingerprint) => isSameKey(a, b) && isSameList(a, b);
const hasSameKey = (job: RunnerJob, { fingerprint }: RtDocument) => isSameKey(job.fingerprint, fingerprint);
const hasSameItems = (job: RunnerJob, { fingerprint }: RtDocument) => isSameList(job.fingerprint, fingerprint);

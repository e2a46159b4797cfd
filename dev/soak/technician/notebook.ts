import type { AnswerValue } from '../../../src/domain/works/field-work';
import { isMediaPlaceholder } from '../../../src/works/data/media/placeholder';
import type { WorkGestures } from '../../../src/works/data/gestures/work-gestures';
import { hoursFact, lineFact, noteFact, type Facts } from './facts';

interface Entry {
  workId: string;
  /** What it is called among the work's facts. */
  fact: string;
  /** Null when it has to be gone. */
  told: string | null;
  /** Each command that is about it names one of these. */
  about: readonly string[];
}

type Gesture = (...given: unknown[]) => unknown;

/** What is only ever added to a work. */
const ADDED = /^(hours|note|answer (\S+ )?\S+ foto) /;

/** What somebody has recorded on their phone, as they would tell it in the evening. */
export function createNotebook(look: (uri: string) => string) {
  const entries = new Map<string, Entry>();
  const pictures = new Map<string, string>();
  const hours = new Map<string, { startAt: string; endAt: string; note?: string | null }>();

  function write(workId: string, fact: string, told: string | null, ...about: readonly string[]): void {
    entries.set(`${workId} ${fact}`, { workId, fact, told, about });
  }

  function forget(workId: string | null, isMeant: (entry: Entry) => boolean): void {
    for (const [key, entry] of entries) if (entry.workId === workId && isMeant(entry)) entries.delete(key);
  }

  function writeAnswer(workId: string, field: string, fieldId: string, value: AnswerValue | null): void {
    const items = Array.isArray(value) ? value : [value];
    const taken = items.filter(isMediaPlaceholder);
    for (const { $media } of taken) {
      // A blocked phone still holds pictures of other evenings, which aren't in this one's notebook.
      if (pictures.has($media)) write(workId, `${field} ${pictures.get($media)}`, 'once', $media);
    }
    if (taken.length === 0) write(workId, field, JSON.stringify(value), fieldId);
  }

  /** Somebody else has given the same service the same quantity, and one line stands for both. */
  const isThereAsTheirs = (workId: string, told: string | null, facts: Facts): boolean =>
    Object.entries(facts).some(
      ([name, fact]) => name.startsWith('line ') && fact === told && !entries.has(`${workId} ${name}`),
    );

  const WRITE: { [Name in keyof WorkGestures]?: (result: never, ...given: Parameters<WorkGestures[Name]>) => void } = {
    attachMedia: (id: string, { localUri }) => void pictures.set(id, look(localUri)),
    addSegment(id: string, { workId, ...times }) {
      hours.set(id, times);
      write(workId, `hours ${id}`, hoursFact(times), id);
    },
    updateSegment(_, { id, workId, ...change }) {
      const corrected = { ...hours.get(id)!, ...change };
      hours.set(id, corrected);
      write(workId, `hours ${id}`, hoursFact(corrected), id);
    },
    deleteSegment: (_, id, workId) => write(workId, `hours ${id}`, null, id),
    setServiceQuantity(id: string, { workId, replacesLineId, ...line }) {
      if (replacesLineId) {
        // What they wrote before may stand there as somebody else's line, which is gone now.
        forget(workId, ({ fact, told }) => fact.startsWith('line ') && !!told?.startsWith(`${line.productId} `));
        write(workId, `line ${replacesLineId}`, null, replacesLineId, id);
      }
      write(workId, `line ${id}`, lineFact(line), id);
    },
    addNote: (id: string, { workId, ...note }) => write(workId, `note ${id}`, noteFact(note), id),
    answerChecklist(_, { workId, answers }) {
      for (const { fieldId, value } of answers) writeAnswer(workId, `answer ${fieldId}`, fieldId, value);
    },
    answerAssetChecklist(_, { workId, assetId, answers }) {
      for (const { fieldId, value } of answers) writeAnswer(workId, `answer ${assetId} ${fieldId}`, assetId, value);
    },
    recordScan: (_, { workId, assetId }) => void (workId && write(workId, `asset ${assetId}`, 'scanned', assetId)),
    changeStatus: (_, { workId, status }) => write(workId, 'status', status, 'status'),
    setSignature: (_, { workId, signerName }) => write(workId, 'signature', signerName, 'signerName'),
  };

  return {
    /** The same gestures, each written down once the phone has it. Of some that are stored together, it has all or none. */
    following(gestures: WorkGestures): WorkGestures {
      let stored: (() => void)[] = [];
      let depth = 0;
      const following =
        (name: string, gesture: Gesture): Gesture =>
        (...given) => {
          depth += 1;
          try {
            const result = gesture(...given);
            stored.push(() => (WRITE as Record<string, Gesture | undefined>)[name]?.(result, ...given));
            if (depth === 1) for (const note of stored) note();
            return result;
          } finally {
            depth -= 1;
            if (depth === 0) stored = [];
          }
        };
      const followed = Object.entries(gestures as unknown as Record<string, Gesture>);
      return Object.fromEntries(followed.map(([name, gesture]) => [name, following(name, gesture)])) as never;
    },

    /** They have given up what a command was about, or others have changed it. */
    strike(workId: string | null, command: string): void {
      forget(workId, ({ about }) => about.some((name) => command.includes(JSON.stringify(name))));
      if (!command.includes('"quantityMode"')) return;
      // Sent again after a question, the line has another id. What the service asks for goes with it.
      const line = lineFact(JSON.parse(command).input);
      forget(workId, ({ fact, told }) => told === line || fact.startsWith('answer '));
    },

    pictureOf: (mediaId: string): string | null => pictures.get(mediaId) ?? null,

    workIds: () => [...new Set([...entries.values()].map(({ workId }) => workId))],

    /** What a work doesn't hold as it was recorded. Where others are at it too, the last word may be theirs. */
    missingFrom: (workId: string, facts: Facts, isShared: boolean): string[] =>
      [...entries.values()]
        .filter((entry) => entry.workId === workId && (facts[entry.fact] ?? null) !== entry.told)
        .filter(({ fact }) => !isShared || ADDED.test(fact))
        .filter(({ told }) => !isThereAsTheirs(workId, told, facts))
        .map(({ fact, told }) => `${fact}: recorded ${told}, found ${facts[fact]}`),
  };
}

export type Notebook = ReturnType<typeof createNotebook>;

import type { AnswerValue, FieldLine, FieldNote, FieldSegment, FieldWork } from '../../../src/domain/works/field-work';
import { isMediaPlaceholder } from '../../../src/works/data/media/placeholder';

/** All that a technician can have put on a work, by names that a person would look for. */
export type Facts = Readonly<Record<string, string>>;

type Fact = readonly [name: string, told: string];

export const hoursFact = ({
  startAt,
  endAt,
  note,
}: Pick<FieldSegment, 'startAt' | 'endAt'> & { note?: string | null }) => `${startAt} to ${endAt} ${note ?? ''}`;
export const noteFact = ({ body, inReport }: Pick<FieldNote, 'body' | 'inReport'>) => `${body} ${inReport}`;
export const lineFact = ({ productId, quantity }: Pick<FieldLine, 'productId' | 'quantity'>) =>
  `${productId} ${quantity}`;

/** `pictureOf` tells what is on a picture, by its key or by its id on the phone. */
export function factsOf(work: FieldWork, pictureOf: (name: string) => string | null): Facts {
  const answers = (prefix: string, fields: readonly { fieldId: string; answer: { value: AnswerValue } | null }[]) =>
    fields.flatMap(({ fieldId, answer }) =>
      answerFacts(`answer ${prefix}${fieldId}`, answer?.value ?? null, pictureOf),
    );
  return counted([
    ['status', work.status],
    ['seconds', String(work.totalSeconds)],
    ...(work.customerSignerName ? [['signature', work.customerSignerName] as const] : []),
    ...work.segments.map((hours) => [`hours ${hours.id}`, hoursFact(hours)] as const),
    ...work.notes.map((note) => [`note ${note.id}`, noteFact(note)] as const),
    ...work.lines.map((line) => [`line ${line.id}`, lineFact(line)] as const),
    ...work.expectedAssets
      .filter(({ scanned }) => scanned)
      .map(({ assetId }) => [`asset ${assetId}`, 'scanned'] as const),
    ...toldOnce(
      work.checklists.filter(({ perAsset }) => !perAsset).map(({ checklist }) => answers('', checklist.fields)),
    ),
    ...work.assetChecklists.flatMap(({ assetId, checklist }) => answers(`${assetId} `, checklist.fields)),
  ]);
}

function answerFacts(field: string, value: AnswerValue | null, pictureOf: (name: string) => string | null): Fact[] {
  const items = (Array.isArray(value) ? value : [value]) as (AnswerValue | null)[];
  const pictures = items.map((item) => pictureOf(isMediaPlaceholder(item) ? item.$media : String(item)));
  if (pictures.every((picture) => picture === null)) return [[field, JSON.stringify(value)]];
  return pictures.map((picture, place) => [`${field} ${picture ?? JSON.stringify(items[place])}`, 'once']);
}

/** Two lines of one service ask the same, and have one answer. */
const toldOnce = (lists: readonly (readonly Fact[])[]): Fact[] =>
  lists.flatMap((facts, place) => {
    const before = new Set(lists.slice(0, place).flatMap((list) => list.map(String)));
    return facts.filter((fact) => !before.has(String(fact)));
  });

/** Whatever is there twice says so. */
function counted(facts: readonly Fact[]): Facts {
  const told: Record<string, string> = {};
  for (const [name, fact] of facts) told[name] = name in told ? `${told[name]} and ${fact}` : fact;
  return told;
}

/**
 * What somebody has changed in a step and not saved yet, each with what stood there before. All the rest follows the
 * work, so that a save never takes back what others have written meanwhile.
 */
export type Edits<Draft> = Readonly<Record<string, { from: Draft; to: Draft }>>;

export const draftOf = <Draft>(edits: Edits<Draft>, id: string, stored: Draft): Draft =>
  Object.hasOwn(edits, id) ? edits[id]!.to : stored;

/** A draft that is back at what it was is no change any more. */
export function withEdit<Draft>(edits: Edits<Draft>, id: string, stored: Draft, to: Draft): Edits<Draft> {
  const from = Object.hasOwn(edits, id) ? edits[id]!.from : stored;
  const { [id]: _, ...others } = edits;
  return JSON.stringify(from) === JSON.stringify(to) ? others : { ...others, [id]: { from, to } };
}

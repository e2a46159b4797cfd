import { toTell, troubleRule, troublesIn, type Trouble } from '../../domain/troubles/trouble';
import { onePerApp } from '../../platform/app-memory';
import { steadyNow } from '../../platform/steady-clock';
import { Observed } from '../../platform/observed';
import { HUB_SILENCE_MS } from '../hub-presence';

/** Who tells this device of troubles again and again: its mother till, or the location's hub. */
type Teller = 'mother' | 'hub';

interface Board {
  /** Whatever is wrong with an order of the house, as far as this device has found or heard it. */
  known: readonly Trouble[];
  /** Those of them that call for somebody at this device, and that nothing else here tells of. */
  calls: readonly Trouble[];
  /** Those that this device has found itself. */
  here: readonly Trouble[];
  /** Money that another device may have taken, as the cloud said last: out of its reach, that is what counts. */
  moneyElsewhere: readonly Trouble[];
  /** What each teller said last, and when. */
  told: Partial<Record<Teller, { troubles: readonly Trouble[]; at: number }>>;
  /** The ids of those that somebody has seen to: whoever found them may have yet to hear so. */
  seen: ReadonlySet<string>;
}

export const NO_TROUBLES: Board = {
  known: [],
  calls: [],
  here: [],
  moneyElsewhere: [],
  told: {},
  seen: new Set<string>(),
};

export const troubleBoard = onePerApp(() => new Observed<Board>(NO_TROUBLES));

/** Whoever says nothing any more has told of what may be over since. */
export function toldBy(teller: Teller): readonly Trouble[] {
  const last = troubleBoard().get().told[teller];
  return last && steadyNow() - last.at <= HUB_SILENCE_MS ? last.troubles : [];
}

export function hearTroubles(teller: Teller, said: unknown): void {
  const { told } = troubleBoard().get();
  troubleBoard().patch({ told: { ...told, [teller]: { troubles: troublesIn(said), at: steadyNow() } } });
}

/** What the hub tells the other tills, unless somebody sees to it already. A till's own handhelds hear everything. */
export function troublesForTills(): Trouble[] {
  const { here, seen } = troubleBoard().get();
  return toTell(here.filter((trouble) => troubleRule(trouble).reaches !== 'handhelds' && !seen.has(trouble.id)));
}

export const troublesForHandhelds = (): Trouble[] => toTell(troubleBoard().get().known);

export function noteSeen(ids: readonly string[]): void {
  const { seen, known, calls } = troubleBoard().get();
  if (ids.every((id) => seen.has(id))) return;
  const isLeft = ({ id }: Trouble) => !ids.includes(id);
  troubleBoard().patch({ seen: new Set([...seen, ...ids]), known: known.filter(isLeft), calls: calls.filter(isLeft) });
}

/** What was seen to on a handheld, for as long as its mother till still tells of it. */
export const seenForMother = (): string[] =>
  toldBy('mother').flatMap(({ id }) => (troubleBoard().get().seen.has(id) ? [id] : []));

/** Nothing empty goes over the wire. */
export const ifAny = <Name extends string, Item>(name: Name, items: readonly Item[]) =>
  (items.length > 0 ? { [name]: items } : {}) as { [Key in Name]?: readonly Item[] };

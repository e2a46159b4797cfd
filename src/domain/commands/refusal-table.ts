import type { CommandKind } from './command-kinds';

/** What becomes of a gesture that the cloud has refused. */
export type Fate =
  /** It came about without the gesture: there is nothing left to do. */
  | 'cameAbout'
  /** The cloud is asked how things stand, and what is left of the gesture goes again. */
  | 'sendWhatIsLeft'
  /** It goes again as something that the cloud takes. */
  | 'sendInAnotherForm'
  /** It will never be, and people are told. */
  | 'giveUp'
  /** It leaves by itself as soon as somebody who has the right is at work. */
  | 'waitForRight'
  /** Only a person can say. */
  | 'ask';

type FateByKind = { readonly [Kind in CommandKind]?: Fate };

/** One line for every rule that the cloud may name; kinds for which it means something else stand in it by name. */
export type RefusalTable<Rule extends string> = Readonly<Record<Rule, Fate | (FateByKind & { readonly others: Fate })>>;

/** Null for a rule that came after this version. */
export function fateOf<Rule extends string>(table: RefusalTable<Rule>, rule: string, kind: string): Fate | null {
  if (!Object.hasOwn(table, rule)) return null;
  const line = table[rule as Rule];
  return typeof line === 'string' ? line : (line[kind as CommandKind] ?? line.others);
}

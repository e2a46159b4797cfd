import { isRecord } from '../json';
import { isNumber, isText, orNull, recordOf } from '../json-shape';
import { joined } from '../joined';
import { formatCents } from '../money/cents';

/** Something went wrong with what guests ordered or paid, and somebody has to see to it. */
export interface Trouble {
  kind: TroubleKind;
  /** The same on every device for as long as it lasts. */
  id: string;
  orderId: string | null;
  /** Their table, or else whatever people call them by. */
  guest: string;
  amountCents: number | null;
  /** The dishes or the document that it is about. */
  what: string | null;
  /** Why it happened, and what puts it right: whole sentences. */
  why: string | null;
  /** The till or the person that it is for; null where anybody may see to it. */
  concerns: string | null;
}

type Facts = Pick<Trouble, 'what' | 'why'> & { amount: string };

interface TroubleRule {
  /** How far it is told: to the handhelds of the till that found it, to the other tills too, or only on the order itself. */
  reaches: 'handhelds' | 'tills' | 'order';
  /** Somebody may say that they see to it; any other is over only once its cause is. */
  canBeSeenTo: boolean;
  /** A few words behind the guest's name. */
  label: string;
  sentence(facts: Facts): string;
}

const rule = (
  reaches: TroubleRule['reaches'],
  label: string,
  sentence: TroubleRule['sentence'],
  more: Partial<TroubleRule> = {},
): TroubleRule => ({ reaches, label, sentence, canBeSeenTo: false, ...more });

const ofReceipt = ({ what, amount, why }: Facts) => joined(', ', joined(' di ', what, amount), why);
const asTold = ({ what, why }: Facts) => joined(': ', what, why);

export const TROUBLES = {
  payment: rule('order', 'incasso da chiarire', ({ what, amount, why }) =>
    joined(' ', `${joined(' di ', what, amount)} può aver già pagato questo conto.`, why),
  ),
  // One of them goes and asks: from four waiters the kitchen would have the same dishes four times.
  sheet: rule(
    'tills',
    'piatti forse non in cucina',
    ({ what, why }) =>
      joined(' ', `${what ?? 'gli ultimi piatti'}: la comanda forse non è uscita. Chiedi in cucina se l’hanno.`, why),
    { canBeSeenTo: true },
  ),
  unprinted: rule('handhelds', 'comanda non stampata', asTold, { canBeSeenTo: true }),
  receipt: rule('tills', 'scontrino da controllare', ofReceipt),
  twiceIssued: rule('handhelds', 'scontrino forse doppio', ofReceipt, { canBeSeenTo: true }),
  lateDishes: rule(
    'handhelds',
    'piatti su nessun conto',
    ({ what, amount, why }) => joined(' ', `${joined(', ', what, amount)}: su nessun conto.`, why),
    { canBeSeenTo: true },
  ),
  unpaidBill: rule(
    'handhelds',
    'conto non pagato del tutto',
    ({ amount, why }) => joined(' ', amount ? `mancano ${amount}.` : 'il conto non era pagato del tutto.', why),
    { canBeSeenTo: true },
  ),
  refused: rule('handhelds', 'una modifica non è riuscita', asTold, { canBeSeenTo: true }),
  stuck: rule('handhelds', 'una modifica aspetta alla cassa', asTold),
} satisfies Record<string, TroubleRule>;

export type TroubleKind = keyof typeof TROUBLES;

export const troubleRule = ({ kind }: Pick<Trouble, 'kind'>): TroubleRule => TROUBLES[kind];

export const troubleLabel = (trouble: Trouble): string => `${trouble.guest}: ${troubleRule(trouble).label}`;

/** "Tavolo 10: 2 Caffè, €2,60: su nessun conto." */
export function troubleText(trouble: Trouble): string {
  const { guest, amountCents, what, why } = trouble;
  const amount = amountCents === null ? '' : formatCents(amountCents);
  return `${guest}: ${troubleRule(trouble).sentence({ what, why, amount })}`;
}

/** Each once, as whoever told of it last knows it. */
export const eachOnce = (troubles: readonly Trouble[]): Trouble[] => [
  ...new Map(troubles.map((trouble) => [trouble.id, trouble])).values(),
];

const MOST_TOLD = 50;

/** What travels every few seconds. Money that may be taken twice is never left out for the sheets of a dead printer. */
export const toTell = (troubles: readonly Trouble[]): Trouble[] =>
  troubles
    .toSorted((one, other) => Number(other.kind === 'payment') - Number(one.kind === 'payment'))
    .slice(0, MOST_TOLD);

const hasShape = recordOf<Omit<Trouble, 'kind'>>({
  id: isText,
  orderId: orNull(isText),
  guest: isText,
  amountCents: orNull(isNumber),
  what: orNull(isText),
  why: orNull(isText),
  concerns: orNull(isText),
});

const isTrouble = (value: unknown): value is Trouble =>
  isRecord(value) && Object.hasOwn(TROUBLES, String(value.kind)) && hasShape(value);

/** Those that this version knows how to tell, of what another device says. */
export const troublesIn = (told: unknown): Trouble[] => (Array.isArray(told) ? told.filter(isTrouble) : []);

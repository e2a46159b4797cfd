/*
 * Keeps the evening's guests as a table in plain text, turns each row into a party when the module
 * loads, and works out bills from the demo's menu cards. Dishes are looked up by their exact name,
 * so a name in the table has to be spelled as it is on a card. Money is in euros in the table and
 * in cents in a bill.
 */
import { BAR_CARD, RESTAURANT_CARD } from '../../dev/cloud/demo/menu-card';

/** Who eats here tonight. What they want of a dish stands in brackets. */
const TONIGHT = `
  table | guests | eat                                                             | and then                | less | pay
  1     | 2      | 2 Polpo e patate, 1 Fritto misto, 1 Orata al sale               | 2 Caffè                 |      | together
  2     | 4      | 2 Margherita, 1 Diavola, 1 Napoli, 4 Birra bionda 33 cl         |                         |      | 4 parts
  3     | 2      | 1 Trofie al pesto, 1 Zuppa di pesce, 1 Acqua 50 cl              | 1 Tiramisù              | 10 % | together
  4     | 3      | 3 Cappon magro, 2 Buridda di seppie, 1 Gavi                     | 3 Sorbetto al limone    | 5 €  | 3 parts
  5     | 1      | 1 Pasta in bianco, 1 Calice di rosso                            |                         |      | together
  6     | 6      | 3 Capricciosa, 2 Calzone, 1 Marinara, 6 Coca-Cola               | 2 Gelato (Crema)        |      | 2 Calzone first
  7     | 2      | 2 Tagliata di manzo (Media), 1 Patate al forno, 1 Prosecco      |                         | 15 % | 2 parts
  8     | 4      | 4 Ravioli al tocco, 2 Tomaxelle, 2 Cima alla genovese           |                         |      | 50 € first
  9     | 2      | 1 Linguine all’astice, 1 Tonno alla piastra                     |                         |      | together
  10    | 8      | 8 Torta pasqualina, 5 Gnocchi al pesto, 3 Lasagne al forno      | 8 Canestrelli           | 20 € | together
  11    | 3      | 1 Wurstel e patatine, 2 Bufala, 3 Aranciata                     |                         |      | together
  12    | 2      | 2 Mandilli al pesto, 1 Cinque Terre                             |                         |      | 2 parts
  V1    | 4      | 4 Spritz, 1 Insalata di mare, 2 Panissa fritta                  |                         |      | together
  V2    | 2      | 1 Filetto alla griglia (Al sangue), 1 Verdure grigliate         |                         | 10 % | together
  V3    | 6      | 6 Acciughe ripiene, 4 Branzino alla ligure, 2 Grigliata di mare | 6 Semifreddo al torrone | 30 € | together
  V4    | 1      | 1 Gnocchi al pesto                                              |                         |      | together
  V5    | 3      | 2 Quattro formaggi, 1 Romana, 1 Birra rossa 33 cl               |                         |      | 1 Romana first
  V6    | 2      | 1 Coniglio alla ligure, 1 Insalata mista, 1 Insalata verde      |                         |      | 10 € first
  V7    | 4      | 2 Penne all’arrabbiata, 2 Costolette d’agnello (Media)          | 3 Torta di nocciole     |      | together
  V8    | 2      | 2 Vitello tonnato, 1 Rossese di Dolceacqua                      |                         | 5 %  | 2 parts
`;

/** "2 Tagliata di manzo (Media)". */
export interface Wish {
  /**
   * The name without the choice in brackets, which is the key that onCard looks up.
   */
  dish: string;
  count: number;
  /** What is chosen about it, if anything. */
  choice: string | null;
}

export interface Party {
  table: string;
  /**
   * Each guest adds a cover to the bill, whatever they eat.
   */
  guests: number;
  /** What they order each time that somebody comes by. */
  rounds: Wish[][];
  /**
   * The amount is in whole euros or in percent, as written in the table, and not in cents.
   */
  discount: { amount: number; of: '€' | '%' } | null;
  /** In how many equal parts they pay. */
  parts: number;
  /** What one of them pays before the others: an amount in euros, or some dishes. */
  first: { count: number; of: string } | null;
}

/**
 * A comma with a space after it parts two wishes, so the name of a dish can't contain one.
 */
const wishesOf = (text: string): Wish[] =>
  text.split(', ').map((wish) => {
    // The dish is matched lazily so that the brackets fall to the choice: "2 Tagliata di manzo
    // (Media)" gives 2, "Tagliata di manzo" and "Media". Without brackets the choice is null.
    const [, count, dish, choice = null] = /^(\d+) (.+?)(?: \((.+)\))?$/.exec(wish)!;
    return { dish: dish!, count: Number(count), choice };
  });

function partyOf(row: string): Party {
  // Rows have no bar at either end, so five bars make six cells, and an empty cell becomes an
  // empty string.
  const cells = row.split('|').map((cell) => cell.trim());
  const [table, guests, eat, andThen, less, pay] = cells as [string, string, string, string, string, string];
  // "10 %" gives "10" and "%". An empty cell leaves no unit, which is why the discount below is
  // decided by the cell itself.
  const [amount, discountOf] = less.split(' ');
  // "4 parts" gives 4; "together" and "50 € first" don't match and fall back to 1.
  const [, parts = 1] = /^(\d+) parts$/.exec(pay) ?? [];
  // "50 € first" gives 50 of "€", and "2 Calzone first" gives 2 of "Calzone". Anything else leaves
  // both undefined.
  const [, count, firstOf] = /^(\d+) (.+) first$/.exec(pay) ?? [];
  return {
    table,
    guests: Number(guests),
    rounds: [eat, andThen].filter(Boolean).map(wishesOf),
    discount: less === '' ? null : { amount: Number(amount), of: discountOf as '€' | '%' },
    parts: Number(parts),
    first: firstOf === undefined ? null : { count: Number(count), of: firstOf },
  };
}

/**
 * Trimming removes the blank lines at both ends, so that the first line is the heading, which is
 * dropped.
 */
export const PARTIES: readonly Party[] = TONIGHT.trim().split('\n').slice(1).map(partyOf);

const COVER_CENTS = 250;

/**
 * Dishes stand either directly in a category or in its sections, and both are flattened into one
 * map. Of two dishes with the same name the later one stays, so the bar's card wins over the
 * restaurant's.
 */
const CARD = new Map(
  [...RESTAURANT_CARD, ...BAR_CARD].flatMap(({ name: category, department, dishes = [], sections = {} }) =>
    [...dishes, ...Object.values(sections).flat()].map(([dish, cents]) => [dish, { category, department, cents }]),
  ),
);

/** Where a dish stands on the card, who makes it, and what it costs. */
export const onCard = (dish: string) => CARD.get(dish)!;

/** What a party has to pay, by the card. */
export function billOf({ guests, rounds, discount }: Party): number {
  // A dish in a party's rounds needs a price on the card, or the bill comes out wrong.
  const dishes = rounds.flat().map(({ dish, count }) => count * onCard(dish).cents!);
  // Covers are part of the sum before any discount: four guests start at 1000 cents.
  const full = [guests * COVER_CENTS, ...dishes].reduce((sum, cents) => sum + cents);
  if (discount === null) return full;
  // With 6000 cents in full, "5 €" leaves 5500 and "10 %" leaves 5400. Nothing is rounded, so a
  // percentage in the table should come out in whole cents.
  return discount.of === '€' ? full - discount.amount * 100 : (full * (100 - discount.amount)) / 100;
}

/*
 * Builds the ordinary demo snapshot with a generated menu in place of the usual cards, then fills
 * its customer list up to a fixed total. The added customers bring no contacts or addresses of
 * their own. One seeded generator supplies the words and names, first for the dishes and then for
 * the customers, so changing the number of products also changes the customers' names.
 */
import { CustomerKind } from '../../../src/api/schema-enums';
import type { CustomerRecord } from '../customers/records';
import { seededRandom } from '../seeded-random';
import type { CloudSnapshot } from '../state';
import type { CardCategory } from './menu-card';
import { osteria } from './osteria';

export const MANY_PRODUCTS = 5000;
/** In each category. */
const DISHES = 50;
const CUSTOMERS = 20_000;

const WORDS = ['Pesto', 'Mare', 'Monti', 'Basilico', 'Noci', 'Limone', 'Olive', 'Zafferano', 'Tartufo', 'Funghi'];
const FIRST_NAMES = ['Anna', 'Bruno', 'Carla', 'Dario', 'Emma', 'Fabio', 'Gaia', 'Hugo', 'Ilaria', 'Lorenzo'];
const LAST_NAMES = ['Rossi', 'Ferrari', 'Bianchi', 'Romano', 'Gallo', 'Costa', 'Fontana', 'Conti', 'Greco', 'Marino'];

/** The same house grown to the size that everything has to stay fast for, with 20,000 customers. */
export function largeOsteria(products = MANY_PRODUCTS): Partial<CloudSnapshot> {
  const random = seededRandom(1);
  const oneOf = <Item>(items: readonly Item[]) => items[Math.floor(random() * items.length)]!;

  const categories = Array.from({ length: products / DISHES }, (_, category): CardCategory => {
    // Words repeat, so the running number keeps names distinct: category 2, dish 7 ends in 107 and
    // costs 500 + 7 * 20 = 640 cents.
    const dishes = Array.from(
      { length: DISHES },
      (_dish, dish) => [`${oneOf(WORDS)} e ${oneOf(WORDS)} ${category * DISHES + dish}`, 500 + dish * 20] as const,
    );
    return { name: `Reparto ${category + 1}`, color: '#3C8DAD', department: 'cucina', groups: ['aglio'], dishes };
  });
  const small = osteria([{ name: 'Ristorante', channels: ['dine_in', 'takeaway', 'delivery'], categories }]);

  const model = small.customers![0]!;
  // Subtracting the customers already there makes the total exact. The copies take what they don't
  // override from the first customer; the fiscal code is cleared because it belongs to one person.
  const grown = Array.from({ length: CUSTOMERS - small.customers!.length }, (_, index): CustomerRecord => {
    const firstName = oneOf(FIRST_NAMES);
    const lastName = `${oneOf(LAST_NAMES)} ${index}`;
    return { ...model, id: `grande-${index}`, kind: CustomerKind.Lite, fiscalCode: null, firstName, lastName };
  });
  return { ...small, customers: [...small.customers!, ...grown] };
}

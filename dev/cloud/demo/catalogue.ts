/*
 * Builds the demo menus, categories, products and modifier groups of a business from compact
 * cards. Categories and their dishes are turned into records one after another, sharing the
 * growing lists, whose lengths supply sort orders and product numbers. Along the way it notes
 * which products and categories use each modifier group. The groups themselves are built at the
 * end, once those notes are complete, and their ingredients are then added as products.
 */
import type { SalesChannel } from '../../../src/api/schema-enums';
import type { CategoryRecord, MenuRecord, ModifierTargetRecord, Price, ProductRecord } from '../catalogue/records';
import type { CloudSnapshot } from '../state';
import type { CardCategory } from './menu-card';
import { modifierGroupsOf } from './modifier-groups';

export interface Card {
  name: string;
  channels: readonly SalesChannel[];
  categories: readonly CardCategory[];
}

/**
 * The slug doubles as an id, so equal names give equal ids. "Caffè" becomes "caffe", and "¼"
 * becomes "1-4".
 */
const slugOf = (name: string) =>
  name
    // Writes ¼ out as well, or a quarter and a half of the house wine would be one product.
    .normalize('NFKD')
    .toLowerCase()
    .replace(/\p{M}/gu, '')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');

/** Bringing a dish to the door costs a tenth more, in steps of ten cents. */
const delivered = (cents: number) => Math.round((cents * 1.1) / 10) * 10;

/**
 * Only the delivery price is raised: a dish at 1250 cents costs 1375 with the tenth added, rounded
 * to 1380. Drinks are taxed at 10 percent at the table and 22 when taken away or delivered. What
 * is served only at the table has no other prices.
 */
function pricesOf(cents: number, { drinks, onlyAtTable }: CardCategory): ProductRecord['prices'] {
  const table: Price = { priceCents: cents, vatRate: 10 };
  if (onlyAtTable) return { dine_in: table };
  const away = { priceCents: cents, vatRate: drinks ? 22 : 10 };
  return { dine_in: table, takeaway: away, delivery: { ...away, priceCents: delivered(cents) } };
}

const COURSES = ['Antipasti', 'Primi', 'Secondi', 'Dolci'];

/** The records behind the cards that a guest reads, for the kitchens of the given locations. */
export function catalogueOf(businessId: string, locationIds: readonly string[], cards: readonly Card[]) {
  const categories: CategoryRecord[] = [];
  const products: ProductRecord[] = [];
  const groupTargets = new Map<string, ModifierTargetRecord[]>();

  // Appends to the targets already noted, since several dishes or categories can use the same
  // group.
  function attach(groups: readonly string[] = [], scope: ModifierTargetRecord['scope'], targetId: string): void {
    for (const key of groups) {
      groupTargets.set(key, [...(groupTargets.get(key) ?? []), { scope, kind: 'attach', targetId }]);
    }
  }

  // Pushes a product with plain defaults that the given fields override, and returns its id. The
  // id comes from the name passed first, even when the given fields carry another name to show.
  function addProduct(name: string, given: Partial<ProductRecord>): string {
    const id = slugOf(name);
    products.push({
      id,
      businessId,
      name,
      slug: id,
      internalName: null,
      plu: null,
      type: 'standard',
      status: 'active',
      color: null,
      prices: {},
      askPrice: null,
      askName: false,
      departments: [],
      ...given,
    });
    return id;
  }

  const addDishes = (category: CardCategory, dishes: CardCategory['dishes'] = []) =>
    dishes.map(([name, cents, groups]) => {
      // The number is taken before the product is pushed. Four course markers and the cover come
      // first, so the first dish gets "6". A dish whose price is null has no fixed prices, and
      // asks for both price and name at sale.
      const id = addProduct(name, {
        plu: String(products.length + 1),
        prices: cents === null ? {} : pricesOf(cents, category),
        askPrice: cents === null ? { vatRate: 10 } : null,
        askName: cents === null,
        departments: locationIds.map((id) => ({ departmentId: `${id}-${category.department}`, role: 'primary' })),
      });
      attach(groups, 'product', id);
      return id;
    });

  function addCategory(name: string, given: Partial<CategoryRecord> & Pick<CategoryRecord, 'menuIds' | 'productIds'>) {
    const slug = slugOf(name);
    // The parent's id goes in front, so sections of the same name under different categories keep
    // separate ids.
    const id = given.parentCategoryId ? `${given.parentCategoryId}-${slug}` : slug;
    const sortOrder = categories.length;
    categories.push({ id, businessId, parentCategoryId: null, name, slug, sortOrder, color: null, ...given });
    return id;
  }

  // These are shown as "Antipasti" and so on, but their ids start with "segue-", which keeps them
  // apart from a product that simply has the course's name.
  const courseIds = COURSES.map((name) => addProduct(`Segue ${name}`, { name, type: 'course_marker' }));
  addProduct('Coperto', { type: 'cover', prices: { dine_in: { priceCents: 250, vatRate: 10 } } });

  const menuIdOf = (card: Card) => `menu-${slugOf(card.name)}`;
  const menus: MenuRecord[] = cards.map((card, sortOrder) => ({
    id: menuIdOf(card),
    businessId,
    name: card.name,
    slug: slugOf(card.name),
    sortOrder,
    channels: card.channels,
    productIds: courseIds,
  }));
  // A category object shared by several cards is made once and listed under each of their menus.
  // This goes by identity: an equal copy would be added again.
  for (const category of new Set(cards.flatMap((card) => card.categories))) {
    const { name, color, dishes, groups, sections = {} } = category;
    const menuIds = cards.filter((card) => card.categories.includes(category)).map(menuIdOf);
    const parentCategoryId = addCategory(name, { menuIds, color, productIds: addDishes(category, dishes) });
    attach(groups, 'category', parentCategoryId);
    for (const [section, sectionDishes] of Object.entries(sections)) {
      addCategory(section, { menuIds, color, parentCategoryId, productIds: addDishes(category, sectionDishes) });
    }
  }
  // Must follow the loop above, which fills the targets read here.
  const { modifierGroups, ingredients } = modifierGroupsOf(businessId, (key) => groupTargets.get(key) ?? []);
  for (const { name, ...ingredient } of ingredients) addProduct(name, { ...ingredient, type: 'ingredient' });
  return { menus, categories, products, modifierGroups } satisfies Partial<CloudSnapshot>;
}

/*
 * Expands a compact table of modifier groups into full records, together with the products their
 * options stand for. modifierGroupsOf turns the names under add and remove into options, and on
 * the way productIdOf collects the products in a map shared by all groups. Groups marked with
 * dishes skip that map, since their options point at products of the card. The caller decides
 * through targetsOf where a group applies.
 */
import type { ModifierOptionRole } from '../../../src/api/schema-enums';
import type { ModifierGroupRecord, ModifierTargetRecord, Price, ProductRecord } from '../catalogue/records';

/**
 * Keys of add are option names and its values are prices in cents; the names under remove cost
 * nothing. The omitted fields are filled in by modifierGroupsOf.
 */
type Group = Omit<ModifierGroupRecord, 'businessId' | 'id' | 'options' | 'sortOrder' | 'targets'> & {
  add?: Readonly<Record<string, number>>;
  remove?: readonly string[];
  /** Its options stand on the card too, under the same names. */
  dishes?: true;
};

/**
 * Entries spread one of these presets and then override it, so the order counts: gusti raises
 * maxSelect to 3 and misura changes pricingMode only because their own values come after the
 * spread.
 */
const CHOICE = { kind: 'standard', minSelect: 1, maxSelect: 1, pricingMode: 'add' } as const;
const OPTIONAL = { kind: 'standard', minSelect: 0, maxSelect: null, pricingMode: 'add' } as const;
/** One ingredient of a dish. What the kitchen reads is the option's name. */
const INGREDIENT = { kind: 'ingredient', minSelect: 0, maxSelect: null, pricingMode: 'add' } as const;

/**
 * A key becomes the group's id and the start of its option ids, and its position becomes
 * sortOrder. Renaming or moving an entry therefore changes the records.
 */
const GROUPS: Readonly<Record<string, Group>> = {
  cottura: { name: 'Cottura', ...CHOICE, add: { 'Al sangue': 0, Media: 0, 'Ben cotta': 0 } },
  contorno: {
    name: 'Contorno',
    ...OPTIONAL,
    maxSelect: 1,
    dishes: true,
    add: { 'Patate al forno': 350, 'Insalata verde': 300 },
  },
  impasto: { name: 'Impasto', ...OPTIONAL, maxSelect: 1, add: { Integrale: 100, 'Senza glutine': 250 } },
  mozzarella: {
    name: 'Mozzarella',
    ...INGREDIENT,
    add: { 'Doppia mozzarella': 150 },
    remove: ['Senza mozzarella'],
  },
  basilico: { name: 'Basilico', ...INGREDIENT, remove: ['Senza basilico'] },
  aglio: { name: 'Aglio', ...INGREDIENT, remove: ['Senza aglio'] },
  formaggio: { name: 'Formaggio', ...INGREDIENT, add: { 'Doppio formaggio': 100 }, remove: ['Senza formaggio'] },
  aggiunte: {
    name: 'Aggiunte',
    ...OPTIONAL,
    add: {
      'Mozzarella di bufala': 250,
      'Prosciutto crudo': 250,
      'Prosciutto cotto': 200,
      'Salamino piccante': 150,
      Funghi: 150,
      Acciughe: 150,
      Olive: 100,
      Rucola: 100,
    },
  },
  misura: { name: 'Misura', ...CHOICE, pricingMode: 'replace', add: { Piccola: 350, Media: 550, Litro: 1000 } },
  ghiaccio: { name: 'Come lo vuoi', ...OPTIONAL, add: { 'Senza ghiaccio': 0, 'Con limone': 0 } },
  topping: { name: 'Salsa', ...CHOICE, add: { 'Frutti di bosco': 0, Caramello: 0, Cioccolato: 0 } },
  gusti: {
    name: 'Gusti',
    ...CHOICE,
    maxSelect: 3,
    add: { Crema: 0, Cioccolato: 0, Nocciola: 0, Limone: 0, Fragola: 0, Pistacchio: 50 },
  },
};

/** What the options are made of: a dish of the card, or something that is sold with one only. */
type Ingredient = Pick<ProductRecord, 'id' | 'name' | 'prices'>;

/** The groups and their ingredients, at the given places. */
export function modifierGroupsOf(businessId: string, targetsOf: (key: string) => readonly ModifierTargetRecord[]) {
  const ingredients = new Map<string, Ingredient>();

  // The price is part of the id, so equal names at different prices stay apart: Media gives
  // media-0 as a way of cooking and media-550 as a size. Equal name and price meet in one entry,
  // as Cioccolato does for topping and gusti.
  function productIdOf(name: string, price: Price): string {
    const id = `${slugOf(name)}-${price.priceCents}`;
    ingredients.set(id, { id, name, prices: { dine_in: price, takeaway: price, delivery: price } });
    return id;
  }

  const modifierGroups = Object.entries(GROUPS).map(
    ([key, { add = {}, remove = [], dishes, ...group }], sortOrder): ModifierGroupRecord => {
      const isIngredient = group.kind === 'ingredient';
      // The price of the ingredient itself, taken from the first addition: 150 for mozzarella, 0
      // for basilico, which has none. Additions and removals of the group then share one product,
      // so Senza mozzarella costs 0 but points at mozzarella-150.
      const usual = { priceCents: Object.values(add)[0] ?? 0, vatRate: 10 };
      const option = (name: string, priceCents: number, taken: ModifierOptionRole) => {
        const slug = slugOf(name);
        const price = { priceCents, vatRate: 10 };
        // A function rather than a value, because calling it registers a product. For contorno it
        // must not run: there the slug, such as patate-al-forno, has to be the id of a dish on the
        // card.
        const ingredient = () => (isIngredient ? productIdOf(group.name, usual) : productIdOf(name, price));
        return {
          id: `${key}-${taken}-${slug}`,
          productId: dishes ? slug : ingredient(),
          name,
          role: isIngredient ? taken : null,
          price,
        };
      };
      // Additions come before removals, and the sortOrder given below runs through both.
      const options = [
        ...Object.entries(add).map(([name, priceCents]) => option(name, priceCents, 'add')),
        ...remove.map((name) => option(name, 0, 'remove')),
      ];
      return {
        ...group,
        id: key,
        businessId,
        sortOrder,
        options: options.map((made, index) => ({ ...made, sortOrder: index })),
        targets: targetsOf(key),
      };
    },
  );
  return { modifierGroups, ingredients: [...ingredients.values()] };
}

/**
 * Changes case and spaces, nothing else; accents stay as they are.
 */
const slugOf = (name: string) => name.toLowerCase().replaceAll(' ', '-');

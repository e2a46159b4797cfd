/*
 * Edits products, their prices, their departments and their places in categories. Prices and
 * departments are stored on the product, while membership and order live in the category's
 * `productIds`; the links returned to the caller are derived from that list. Edits look their
 * records up through the ownership check and put back whole copies, so fields that a call does not
 * name are carried over by the spread.
 */
import type { DepartmentRole } from '../../../../src/api/schema-enums';
import { businessOf, type AtLocation } from '../../at-location';
import type { CloudModule } from '../../cloud-module';
import type { CloudContext } from '../../context';
import type { CategoryRecord, ProductRecord } from '../records';
import { badRequest, checkedColor, checkReordered, ownRecord, requiredName, type Input } from './business-records';
import { categoryOf } from './categories';
import { withPrice, type PriceAmounts } from './prices';

/**
 * An absent `internalName` and a null one mean different things here, whereas for `color` both
 * mean no change.
 */
interface Words {
  name: string;
  internalName?: string | null;
  color?: string | null;
}

interface Placed {
  categoryId: string;
  productId: string;
}

const productOf = (context: CloudContext, at: AtLocation, id: string) =>
  ownRecord(context, at, context.state.products, id);

/** Left out, a short name or a colour stays as it is; a short name of null is taken away. */
const wordsOf = ({ name, internalName, color }: Words): Partial<ProductRecord> => ({
  name: requiredName(name),
  ...(internalName !== undefined && { internalName: internalName?.trim() || null }),
  ...(color != null && { color: checkedColor(color) }),
});

/**
 * A position is merely the index in `productIds`, counted from 0, so it shifts for the later
 * dishes whenever one is added or removed.
 */
const linksOf = ({ id, productIds }: CategoryRecord) =>
  productIds.map((productId, position) => ({ categoryId: id, productId, position }));

/**
 * Returns a new list and leaves the record's own untouched; a department that is not in it changes
 * nothing.
 */
const withoutDepartment = ({ departments }: ProductRecord, departmentId: string) =>
  departments.filter((department) => department.departmentId !== departmentId);

export const productEdits: CloudModule['Mutation'] = {
  quickEditProduct: {
    needs: 'menu.quickEdit',
    resolve({ input }: Input<Words & { id: string; price?: PriceAmounts | null }>, context) {
      const product = productOf(context, input, input.id);
      // The price is worked out before the put, so a refused price also leaves name and colour
      // unchanged.
      const prices = input.price ? withPrice(context, input, product.prices, input.price) : product.prices;
      // Order matters: the words and prices must come after the spread of the old product to
      // replace its values.
      return context.state.products.put({ ...product, ...wordsOf(input), prices });
    },
  },
  quickCreateProduct: {
    needs: ['menu.quickEdit', 'menu.write'],
    resolve({ input }: Input<Words & PriceAmounts & { categoryId: string }>, context) {
      const { state, clock } = context;
      const category = categoryOf(context, input, input.categoryId);
      const id = clock.newId();
      state.categories.put({ ...category, productIds: [...category.productIds, id] });
      // Starting from an empty price set, the new dish is sold only on the channel of the one list
      // named. The words are spread last so that a short name or colour that was given replaces
      // the null defaults.
      return state.products.put({
        id,
        businessId: businessOf(context, input),
        slug: id,
        internalName: null,
        plu: null,
        type: 'standard',
        status: 'active',
        color: null,
        prices: withPrice(context, input, {}, input),
        askPrice: null,
        askName: false,
        departments: [],
        ...(wordsOf(input) as Words),
      } as ProductRecord);
    },
  },
  setProductPrice: {
    needs: 'menu.write',
    // `vatRate` is a percentage here, not basis points: 10 matches a business rate of 1000. Unlike
    // the quick edit, which keeps the rate the list already has, this call sets it.
    resolve({ input }: Input<PriceAmounts & { productId: string; vatRate: number }>, context) {
      const product = productOf(context, input, input.productId);
      const prices = withPrice(context, input, product.prices, input, input.vatRate);
      context.state.products.put({ ...product, prices });
      return input;
    },
  },
  setProductDepartment: {
    needs: 'device.write',
    resolve({ input }: Input<{ productId: string; departmentId: string; role: DepartmentRole }>, context) {
      const { departmentId, role } = input;
      const department = context.state.departments.get(departmentId);
      // Departments belong to a location rather than to a business, so this check compares the
      // location itself.
      if (department?.locationId !== input.locationId) throw badRequest(`${departmentId} not found`);
      const product = productOf(context, input, input.productId);
      // Dropping the department first keeps one entry for each, so a second call replaces the role
      // instead of adding to it.
      const departments = [...withoutDepartment(product, departmentId), { departmentId, role }];
      context.state.products.put({ ...product, departments });
      return input;
    },
  },
  unsetProductDepartment: {
    needs: 'device.write',
    resolve({ input }: Input<{ productId: string; departmentId: string }>, context) {
      const product = productOf(context, input, input.productId);
      // Unsetting a department the product does not have still answers true.
      context.state.products.put({ ...product, departments: withoutDepartment(product, input.departmentId) });
      return true;
    },
  },
  addProductToCategory: {
    needs: ['menu.quickEdit', 'menu.write'],
    resolve({ input }: Input<Placed & { position: number }>, context) {
      const category = categoryOf(context, input, input.categoryId);
      const { id } = productOf(context, input, input.productId);
      // The dish is taken out before it is put in, so adding one that is already there moves it.
      // The position counts in the list without it: moving a to 2 in a, b, c first leaves b, c and
      // then gives b, c, a. A position past the end appends.
      const productIds = category.productIds.filter((other) => other !== id).toSpliced(input.position, 0, id);
      const links = linksOf(context.state.categories.put({ ...category, productIds }));
      return links.find(({ productId }) => productId === id);
    },
  },
  removeProductFromCategory: {
    needs: ['menu.quickEdit', 'menu.write'],
    resolve({ input }: Input<Placed>, context) {
      const category = categoryOf(context, input, input.categoryId);
      // The link is read before the removal, since the answer carries the position that the dish
      // had.
      const link = linksOf(category).find(({ productId }) => productId === input.productId);
      if (!link) throw badRequest(`category_product not found: ${input.categoryId} ${input.productId}`);
      const productIds = category.productIds.filter((id) => id !== input.productId);
      context.state.categories.put({ ...category, productIds });
      return link;
    },
  },
  reorderCategoryProducts: {
    needs: ['menu.quickEdit', 'menu.write'],
    resolve({ input }: Input<{ categoryId: string; productIds: string[] }>, context) {
      const category = categoryOf(context, input, input.categoryId);
      // Only a permutation passes, so a till with an outdated list can neither drop a dish nor
      // bring one in.
      checkReordered(category.productIds, input.productIds);
      return linksOf(context.state.categories.put({ ...category, productIds: input.productIds }));
    },
  },
};

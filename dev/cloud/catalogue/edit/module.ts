/*
 * Gathers what menu editing needs into one module: queries for price lists, prices, menu links and
 * VAT rates, and the mutations for products and categories. The queries derive their rows from the
 * stored records at each call.
 */
import { businessOf, type AtLocation } from '../../at-location';
import type { CloudModule } from '../../cloud-module';
import { categoryEdits, menuCategoryLinks } from './categories';
import { priceLists, priceRowsOf, USUAL_VAT } from './prices';
import { productEdits } from './products';

/** The menu as it is changed while it is being sold. */
export const menuEditModule: CloudModule = {
  Query: {
    locationSalesChannels: { needs: null, resolve: priceLists },
    productPrices: {
      needs: null,
      // Without a productId the rows of the whole business come back; an id from another business
      // gives an empty list, not an error.
      resolve: (args: AtLocation & { productId?: string | null }, context) =>
        context.state.products
          .where('businessId', businessOf(context, args))
          .filter(({ id }) => args.productId == null || id === args.productId)
          .flatMap(priceRowsOf),
    },
    menuCategories: { needs: null, resolve: (at: AtLocation, context) => menuCategoryLinks(context, at) },
    vatRates: {
      needs: 'fiscalDocument.read',
      resolve: ({ businessId }: { businessId: string }, { state }) =>
        state.businesses
          .get(businessId)!
          .vatRates.map(({ basisPoints }) => ({ basisPoints, isDefault: basisPoints === USUAL_VAT })),
    },
  },
  Mutation: { ...productEdits, ...categoryEdits },
};

import type { SalesChannel } from '../../../src/api/schema-enums';
import { businessOf, type AtLocation } from '../at-location';
import type { CloudModule } from '../cloud-module';
import { menuEditModule } from './edit/module';
import { channelMenu } from './menu';

const placed = <Owner extends string>(owner: Owner, id: string, productIds: readonly string[]) =>
  productIds.map((productId, position) => ({ [owner]: id, productId, position }));

export const catalogueModule: CloudModule = {
  Query: {
    ...menuEditModule.Query,
    menu: {
      needs: null,
      resolve: (args: AtLocation & { channel: SalesChannel; includeEmptyCategories: boolean }, context) =>
        channelMenu(context.state, businessOf(context, args), args.channel, args.includeEmptyCategories),
    },
    departments: {
      needs: 'device.read',
      resolve: ({ locationId }: AtLocation, { state }) => state.departments.where('locationId', locationId),
    },
    locationProductDepartments: {
      needs: 'device.read',
      resolve: (args: AtLocation, context) =>
        context.state.products
          .where('businessId', businessOf(context, args))
          .flatMap(({ id, departments }) => departments.map((department) => ({ ...department, productId: id })))
          .filter(({ departmentId }) => context.state.departments.get(departmentId)?.locationId === args.locationId),
    },
    categories: {
      needs: null,
      resolve: (args: AtLocation, context) => context.state.categories.where('businessId', businessOf(context, args)),
    },
    categoryProducts: {
      needs: null,
      resolve: (args: AtLocation, context) =>
        context.state.categories
          .where('businessId', businessOf(context, args))
          .flatMap(({ id, productIds }) => placed('categoryId', id, productIds)),
    },
    products: {
      needs: null,
      resolve: (args: AtLocation, context) =>
        context.state.products
          .where('businessId', businessOf(context, args))
          .map((product) => ({ ...product, sellable: product.type !== 'ingredient' })),
    },
    menuProducts: {
      needs: null,
      resolve: (args: AtLocation, context) =>
        context.state.menus
          .where('businessId', businessOf(context, args))
          .flatMap(({ id, productIds }) => placed('menuId', id, productIds)),
    },
    registerLayouts: {
      needs: null,
      resolve: ({ locationId }: AtLocation, { state }) => {
        const layouts = state.registerLayouts.where('locationId', locationId);
        return {
          locationId,
          locationLayoutJson: layouts.find(({ terminalId }) => terminalId === null)?.layoutJson ?? null,
          terminals: layouts.filter(({ terminalId }) => terminalId !== null),
        };
      },
    },
  },
  Mutation: menuEditModule.Mutation,
};

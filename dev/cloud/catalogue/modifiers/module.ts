import type { CloudModule } from '../../cloud-module';
import { businessIdOf, type AtLocation } from '../edit/business-records';
import { groupEdits } from './groups';
import { optionEdits } from './options';

/** The choices that come with the dishes, as the tills change them. */
export const modifiersModule: CloudModule = {
  Query: {
    locationModifierGroups: {
      needs: null,
      resolve: (at: AtLocation, context) => context.state.modifierGroups.where('businessId', businessIdOf(context, at)),
    },
    menus: {
      needs: null,
      resolve: (at: AtLocation, context) => context.state.menus.where('businessId', businessIdOf(context, at)),
    },
  },
  Mutation: { ...groupEdits, ...optionEdits },
};

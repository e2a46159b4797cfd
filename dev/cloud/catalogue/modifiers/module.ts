/*
 * Joins the edits of modifier groups and of their options into one module, and adds two queries
 * that return the business's groups and menus as they are stored, with options and targets inside.
 */
import { businessOf, type AtLocation } from '../../at-location';
import type { CloudModule } from '../../cloud-module';
import { groupEdits } from './groups';
import { optionEdits } from './options';

/** The choices that come with the dishes, as the tills change them. */
export const modifiersModule: CloudModule = {
  Query: {
    locationModifierGroups: {
      needs: null,
      resolve: (at: AtLocation, context) => context.state.modifierGroups.where('businessId', businessOf(context, at)),
    },
    menus: {
      needs: null,
      resolve: (at: AtLocation, context) => context.state.menus.where('businessId', businessOf(context, at)),
    },
  },
  Mutation: { ...groupEdits, ...optionEdits },
};

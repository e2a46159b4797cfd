import { type AtLocation } from '../at-location';
import type { CloudModule } from '../cloud-module';
import type { CloudContext } from '../context';
import type { TableRecord } from './records';
import { isLive, tableView } from './table';
import {
  dissolveComposition,
  joinTables,
  setTableStatus,
  splitTable,
  type JoinTables,
  type SetTableStatus,
  type SplitTable,
} from './table-structure';

const bySortOrder = (a: { sortOrder: number }, b: { sortOrder: number }) => a.sortOrder - b.sortOrder;

function liveTables({ state }: CloudContext, locationId: string, on: (table: TableRecord) => boolean) {
  const live = state.tables.where('locationId', locationId).filter((table) => isLive(table) && on(table));
  return live.toSorted(bySortOrder).map((table) => tableView(state, table));
}

export const floorModule: CloudModule = {
  Query: {
    floorsWithTables: {
      needs: null,
      resolve: ({ locationId }: AtLocation, context) =>
        context.state.floors
          .where('locationId', locationId)
          .toSorted(bySortOrder)
          .map((floor) => ({
            ...floor,
            tables: () => liveTables(context, locationId, ({ floorId }) => floorId === floor.id),
          })),
    },
    unassignedTables: {
      needs: null,
      resolve: ({ locationId }: AtLocation, context) =>
        liveTables(context, locationId, ({ floorId }) => floorId === null),
    },
  },
  Mutation: {
    joinTables: {
      needs: 'order.write',
      resolve: ({ input }: { input: JoinTables }, context) => tableView(context.state, joinTables(input, context)),
    },
    splitTable: {
      needs: 'order.write',
      resolve: ({ input }: { input: SplitTable }, context) => splitTable(input, context),
    },
    dissolveComposition: {
      needs: 'order.write',
      resolve: ({ input }: { input: { locationId: string; tableId: string } }, context) =>
        dissolveComposition(input, context),
    },
    setTableStatus: {
      needs: 'order.write',
      resolve: ({ input }: { input: SetTableStatus }, context) =>
        tableView(context.state, setTableStatus(input, context)),
    },
  },
  Subscription: { tableUpdated: 'order.read' },
};

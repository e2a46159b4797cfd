import type { FloorData } from './floor-data';
import { tableTone, type TableTone } from './plan/table-tone';

export interface OpenTableRow {
  orderId: string;
  tableName: string;
  tone: TableTone;
  people: number;
  remainingCents: number;
  openedAt: Date;
}

/** One for each order that sits on a table, whether the catalogue still knows the table or not. */
export const openTableRows = ({ ordersByTable, tableNames }: FloorData): OpenTableRow[] =>
  [...ordersByTable]
    .flatMap(([tableId, orders]) =>
      orders.map(({ id, people, remainingCents, createdAt }) => ({
        orderId: id,
        tableName: tableNames.get(tableId) ?? 'Tavolo non più in catalogo',
        tone: tableTone(orders),
        people,
        remainingCents,
        openedAt: new Date(createdAt),
      })),
    )
    .sort((a, b) => Number(a.openedAt) - Number(b.openedAt));

import type { ReservationTarget } from '../../api/operations/orders/reservations';
import type { ReservationRow } from './reservation-row';

export interface Room {
  /** Null for a table that the catalogue doesn't hold. */
  tableName: (tableId: string) => string | null;
  isTableFree: (tableId: string) => boolean;
}

/** Where guests will sit, or where the cloud would have them sit. */
export interface ReservationPlace {
  tableId: string | null;
  tableName: string;
  text: string;
  mark: 'seated' | 'assigned' | 'missing';
  /** Why their order can't be opened from the list now. */
  arrivalBlock: string | null;
}

export function placeOf(row: ReservationRow, proposal: ReservationTarget | undefined, room: Room): ReservationPlace {
  const isAssigned = row.tableId !== null || row.combinationId !== null;
  const proposed = isAssigned ? undefined : proposal;
  const isKnownTable = proposed?.kind === 'table' && room.tableName(proposed.id) !== null;
  const tableId = row.tableId ?? (isKnownTable ? proposed.id : null);
  const name = tableId === null ? null : room.tableName(tableId);
  const tableName = name ?? 'tavolo';
  const onSeveralTables = row.combinationId !== null || proposed?.kind === 'combination';
  return {
    tableId,
    tableName,
    text: placeText(row, isKnownTable, tableName, onSeveralTables),
    mark: row.status === 'seated' ? 'seated' : isAssigned ? 'assigned' : 'missing',
    arrivalBlock:
      tableId === null
        ? NO_TABLE[onSeveralTables ? 'several' : 'none']
        : room.isTableFree(tableId)
          ? null
          : `${name ?? 'Il tavolo'} è occupato: scegline un altro`,
  };
}

const NO_TABLE = {
  several: 'È su più tavoli: apri il conto da uno dei tavoli',
  none: 'Scegli prima un tavolo',
};

function placeText(row: ReservationRow, isProposed: boolean, tableName: string, onSeveralTables: boolean): string {
  if (row.tableId !== null) return row.status === 'seated' ? `${tableName} · arrivato` : tableName;
  if (row.combinationId !== null) return 'unione di tavoli';
  if (isProposed) return `${tableName} proposto`;
  return onSeveralTables ? 'unione proposta' : 'senza tavolo';
}

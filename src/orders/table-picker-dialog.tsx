import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { readFloors, readTables } from '../store/catalogue/readers/places';
import type { LocalDb } from '../store/local-db';
import { readOpenOrders } from '../store/orders/work-order';
import { PosButton } from '../ui/kit/controls/pos-button';
import { Tile } from '../ui/kit/controls/tile';
import { PosDialog } from '../ui/kit/surfaces/pos-dialog';
import { PosText } from '../ui/kit/text/pos-text';
import { spacing } from '../ui/kit/theme';

export interface TablePickerDialogProps {
  visible: boolean;
  db: LocalDb;
  locationId: string;
  title?: string;
  onCancel: () => void;
  onSelect: (tableId: string, tableName: string) => void;
  /** Goes to whoever sits at a taken table. Absent, the operator is told to choose another one. */
  onVisit?: (orderId: string) => void;
}

/** Chooses a free table of the location. The caller hides it. */
export function TablePickerDialog({ visible, title = 'Cambia tavolo', onCancel, ...choice }: TablePickerDialogProps) {
  return (
    <PosDialog
      visible={visible}
      size="wide"
      title={title}
      onDismiss={onCancel}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onCancel} />}
    >
      {visible && <Tables {...choice} />}
    </PosDialog>
  );
}

type TablesProps = Pick<TablePickerDialogProps, 'db' | 'locationId' | 'onSelect' | 'onVisit'>;

function Tables({ db, locationId, onSelect, onVisit }: TablesProps) {
  const [taken, setTaken] = useState<string | null>(null);
  const floors = useMemo(() => tablesByFloor(db, locationId), [db, locationId]);
  const press = ({ id, name, orderId }: (typeof floors)[number]['tables'][number]) => {
    if (orderId === undefined) onSelect(id, name);
    else if (onVisit) onVisit(orderId);
    else setTaken(name);
  };
  if (floors.length === 0) return <PosText tone="muted">Questa sede non ha tavoli disegnati.</PosText>;
  return (
    <View style={styles.floors}>
      {taken && <PosText tone="danger">{`${taken} è occupato: scegli un tavolo libero.`}</PosText>}
      {floors.map(({ name, tables }) => (
        <View key={name} style={styles.floor}>
          {floors.length > 1 && <PosText weight="medium">{name}</PosText>}
          <View style={styles.tables}>
            {tables.map((table) => (
              <Tile
                key={table.id}
                tone={table.orderId === undefined ? 'neutral' : 'primary'}
                onPress={() => press(table)}
                style={styles.table}
              >
                <PosText weight="medium" numberOfLines={1}>
                  {table.name}
                </PosText>
              </Tile>
            ))}
          </View>
        </View>
      ))}
    </View>
  );
}

function tablesByFloor(db: LocalDb, locationId: string) {
  const orderIds = new Map(readOpenOrders(db, locationId).map(({ tableId, id }) => [tableId, id]));
  const tables = readTables(db, locationId).map((table) => ({ ...table, orderId: orderIds.get(table.id) }));
  return [...readFloors(db, locationId), { id: null, name: 'Senza piano' }]
    .map(({ id, name }) => ({ name, tables: tables.filter((table) => (table.floorId ?? null) === id) }))
    .filter((floor) => floor.tables.length > 0);
}

const styles = StyleSheet.create({
  floors: { gap: spacing.md },
  floor: { gap: spacing.sm },
  tables: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  table: { minWidth: 80 },
});

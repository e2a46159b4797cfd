import { useCallback, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { readFloors, readTables } from '../store/catalogue/readers/places';
import type { LocalDb } from '../store/local-db';
import { readOpenOrders } from '../store/orders/work-order';
import { PosButton } from '../ui/kit/controls/pos-button';
import { PosDialog } from '../ui/kit/surfaces/pos-dialog';
import { PosText } from '../ui/kit/text/pos-text';
import { spacing } from '../ui/kit/theme';
import { useTill } from '../ui/navigation/till';
import { SegmentedTabs } from '../ui/pages/segmented-tabs';
import { useStored } from '../ui/use-stored';
import { FloorCanvas } from './floor/plan/floor-canvas';
import { activeTab, floorTabs, tableShape, tablesOnTab } from './floor/plan/floor-plan';
import { tableTone } from './floor/plan/table-tone';

export interface TablePickerDialogProps {
  visible: boolean;
  title?: string;
  onCancel: () => void;
  onSelect: (tableId: string, tableName: string) => void;
}

/** Chooses a free table of the location. The caller hides it. */
export function TablePickerDialog({ visible, title = 'Cambia tavolo', onCancel, onSelect }: TablePickerDialogProps) {
  return (
    <PosDialog
      visible={visible}
      size="wide"
      scrollable={false}
      title={title}
      onDismiss={onCancel}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onCancel} />}
    >
      {visible && <Tables onSelect={onSelect} />}
    </PosDialog>
  );
}

const readRoom = (db: LocalDb, locationId: string) => ({
  floors: readFloors(db, locationId),
  tables: readTables(db, locationId),
  orders: readOpenOrders(db, locationId),
});

/** Every table can be chosen, also one that isn't laid at this hour. */
function Tables({ onSelect }: Pick<TablePickerDialogProps, 'onSelect'>) {
  const { db, locationId } = useTill();
  const [askedTab, setAskedTab] = useState<string | null>(null);
  const [taken, setTaken] = useState<string | null>(null);
  const { floors, tables, orders } = useStored((stored) => readRoom(stored, locationId), [locationId]);
  const tabs = floorTabs(floors, tables);
  const tabId = activeTab(tabs, askedTab);
  const shapes = useMemo(
    () =>
      tablesOnTab(tables, tabId).map((table) =>
        tableShape(table, tableTone(orders.filter(({ tableId }) => tableId === table.id))),
      ),
    [tables, tabId, orders],
  );
  const press = useCallback(
    (id: string) => {
      // Somebody may have sat down this very moment, or joined the table with another.
      const now = readRoom(db, locationId);
      const table = now.tables.find((each) => each.id === id);
      const isTaken = now.orders.some(({ tableId }) => tableId === id);
      setTaken(table && isTaken ? table.name : null);
      if (table && !isTaken) onSelect(id, table.name);
    },
    [db, locationId, onSelect],
  );
  return (
    <View style={styles.tables}>
      {tabs.length > 1 && (
        <View>
          <SegmentedTabs tabs={tabs} value={tabId!} onChange={setAskedTab} />
        </View>
      )}
      <View style={styles.canvas}>
        <FloorCanvas
          shapes={shapes}
          scaled
          emptyLabel={`${tables.length === 0 ? 'Questa sede' : 'Questo piano'} non ha tavoli disegnati.`}
          onPressShape={press}
        />
      </View>
      {taken !== null && (
        <PosText accessibilityRole="alert" tone="danger">
          {`${taken} è occupato: scegli un tavolo libero.`}
        </PosText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  tables: { gap: spacing.sm, flexShrink: 1 },
  // A phone on its side has less.
  canvas: { height: 380, flexShrink: 1 },
});

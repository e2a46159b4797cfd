import { useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import type { WorkCatalogItem } from '../../../api/operations/works/work-planning';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../ui/kit/text/pos-text';
import { useTill } from '../../../ui/navigation/till';
import { useWorkCatalog } from '../../data/online/use-works';
import { ChoiceRow } from '../../planning/form/choice/choice-row';

interface AddServiceDialogProps {
  onAdd: (service: Pick<WorkCatalogItem, 'productId' | 'name' | 'uom'>) => void;
  onClose: () => void;
}

export function AddServiceDialog({ onAdd, onClose }: AddServiceDialogProps) {
  const { state } = useWorkCatalog(useTill().locationId, true);
  const [search, setSearch] = useState('');
  const wanted = search.trim().toLowerCase();
  const found =
    state.status === 'ready'
      ? state.data.items.filter(({ hourly, name }) => !hourly && name.toLowerCase().includes(wanted))
      : [];
  return (
    <PosDialog
      visible
      title="Aggiungi un servizio"
      scrollable={false}
      onDismiss={onClose}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onClose} />}
    >
      <Stack style={styles.body}>
        {state.status === 'loading' && <PosText tone="muted">Sto cercando…</PosText>}
        {state.status === 'error' && <PosText tone="danger">Il catalogo serve la rete: riprova quando torna.</PosText>}
        <PosTextInput
          accessibilityLabel="Cerca"
          placeholder="Cerca"
          autoCapitalize="none"
          autoCorrect={false}
          value={search}
          onChangeText={setSearch}
        />
        <FlatList
          data={found}
          keyExtractor={({ productId }) => productId}
          keyboardShouldPersistTaps="handled"
          renderItem={({ item }) => <ChoiceRow title={item.name} onPress={() => onAdd(item)} />}
          style={styles.found}
        />
      </Stack>
    </PosDialog>
  );
}

/** As high with one service as with thirty: the field must not move away from whoever types in it. */
const FOUND_DP = 320;

const styles = StyleSheet.create({
  body: { flexShrink: 1 },
  found: { flexGrow: 0, flexShrink: 1, flexBasis: FOUND_DP },
});

import { useMemo, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosPressable } from '../../../../ui/kit/controls/pos-pressable';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../../ui/kit/theme';
import { SearchField } from '../../../../ui/pages/search-field';
import type { ModifierGroupDraft } from '../draft/modifier-group-draft';
import type { ModifierSource } from '../source/modifier-source';
import { pickRows, PICKS, type Pick, type PickRow } from './picks';

interface PickDialogProps {
  /** Shown while there is one. */
  pick: Pick | null;
  source: ModifierSource | null;
  draft: ModifierGroupDraft;
  onPick(pick: Pick, id: string): void;
  onClose(): void;
}

/** Finds one product, category or menu. */
export function PickDialog({ pick, source, draft, onPick, onClose }: PickDialogProps) {
  const [search, setSearch] = useState('');
  const rows = useMemo(
    () => (pick && source ? pickRows(pick, source, draft, search) : []),
    [pick, source, draft, search],
  );
  const close = () => {
    setSearch('');
    onClose();
  };
  return (
    <PosDialog
      visible={pick !== null}
      title={pick ? PICKS[pick].title : ''}
      scrollable={false}
      onDismiss={close}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
    >
      <View style={styles.body}>
        <SearchField placeholder="Cerca" value={search} onChangeText={setSearch} />
        <FlatList
          data={rows}
          keyExtractor={({ id }) => id}
          initialNumToRender={20}
          keyboardShouldPersistTaps="handled"
          ListEmptyComponent={<PosText tone="muted">Nessun risultato</PosText>}
          renderItem={({ item }) => (
            <FoundRow
              row={item}
              onPress={() => {
                setSearch('');
                onPick(pick!, item.id);
              }}
            />
          )}
          style={styles.list}
        />
      </View>
    </PosDialog>
  );
}

const FoundRow = ({ row: { label, detail, refusal }, onPress }: { row: PickRow; onPress(): void }) => (
  <PosPressable accessibilityRole="button" disabled={refusal !== null} onPress={onPress} style={styles.row}>
    <View style={styles.texts}>
      <PosText tone={refusal === null ? 'default' : 'muted'}>{label}</PosText>
      {refusal !== null && (
        <PosText variant="caption" tone="muted">
          {refusal}
        </PosText>
      )}
    </View>
    {detail !== null && <PosText tone="muted">{detail}</PosText>}
  </PosPressable>
);

const styles = StyleSheet.create({
  body: { flexShrink: 1, gap: spacing.sm },
  list: { flexGrow: 0, flexShrink: 1, maxHeight: 6 * MIN_TARGET_DP },
  row: {
    minHeight: MIN_TARGET_DP,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.sm,
    paddingVertical: spacing.xs,
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.hairline,
  },
  texts: { flex: 1 },
});

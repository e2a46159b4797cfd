import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosPressable } from '../../../../ui/kit/controls/pos-pressable';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { useMovedRowsShield } from '../../../../ui/kit/double-tap-shield';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../../../ui/kit/theme';
import { searchChoices, type ChoiceItem } from './search-choices';

interface ChoiceDialogProps {
  title: string;
  choices: readonly ChoiceItem[];
  selectedKey: string | null;
  /** The dialog stays open until its owner takes it away. */
  onPick: (key: string) => void;
  onClose: () => void;
  searchable?: boolean;
}

/** One of many. */
export function ChoiceDialog({ title, choices, selectedKey, onPick, onClose, searchable = false }: ChoiceDialogProps) {
  const [search, setSearch] = useState('');
  const found = searchChoices(choices, search);
  const shieldOf = useMovedRowsShield(found.map(({ key }) => key));
  return (
    <PosDialog
      visible
      title={title}
      onDismiss={onClose}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onClose} />}
    >
      {searchable && (
        <PosTextInput
          accessibilityLabel="Cerca nell'elenco"
          placeholder="Cerca"
          autoCapitalize="none"
          value={search}
          onChangeText={setSearch}
          style={styles.search}
        />
      )}
      {found.map(({ key, label }) => {
        const selected = key === selectedKey;
        return (
          <PosPressable
            key={key}
            accessibilityRole="button"
            accessibilityLabel={label}
            accessibilityState={{ selected }}
            onPress={() => onPick(key)}
            style={[styles.row, shieldOf(key)]}
          >
            <PosText weight="medium" tone={selected ? 'primary' : 'default'}>
              {label}
            </PosText>
          </PosPressable>
        );
      })}
    </PosDialog>
  );
}

const styles = StyleSheet.create({
  search: { marginBottom: spacing.sm },
  row: {
    minHeight: MIN_TARGET_DP,
    justifyContent: 'center',
    paddingVertical: spacing.xs,
    borderBottomWidth: stroke.thin,
    borderBottomColor: colors.hairline,
  },
});

import { StyleSheet, View } from 'react-native';
import type { CatalogMenu } from '../store/catalogue/records';
import { PosButton } from '../ui/kit/controls/pos-button';
import { PosText } from '../ui/kit/text/pos-text';
import { spacing } from '../ui/kit/theme';

const NO_MENU = 'Questa cassa non ha un menu scelto: riapri la scelta della cassa dal menu di navigazione.';

interface EmptyMenuProps {
  menu: Pick<CatalogMenu, 'name'> | null;
  hasCategories: boolean;
  /** Absent where there is nothing to begin with. */
  onEdit?: () => void;
}

export function EmptyMenu({ menu, hasCategories, onEdit }: EmptyMenuProps) {
  const text = !menu
    ? NO_MENU
    : hasCategories
      ? `«${menu.name}» non ha ancora prodotti su questo canale.`
      : `«${menu.name}» non ha categorie su questo canale. Il Catalogo si scarica quando si sceglie la cassa, con la rete accesa.`;
  return (
    <View style={styles.empty}>
      <PosText tone="muted">{text}</PosText>
      {onEdit && (
        <PosButton label="Modifica menu" leadingIcon="pencil" variant="outlined" color="neutral" onPress={onEdit} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  empty: { flex: 1, padding: spacing.md, gap: spacing.md, alignItems: 'flex-start' },
});

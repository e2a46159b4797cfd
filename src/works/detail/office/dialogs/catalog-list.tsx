import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import type { WorkCatalog } from '../../../../api/operations/works/work-planning';
import { formatCents } from '../../../../domain/money/cents';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';
import type { RemoteQueryState } from '../../../../ui/remote/use-remote-query';
import { ErrorBanner } from '../../../planning/form/error-banner';
import { RadioRow } from '../sections/plan/radio-row';
import { named } from './named';

interface CatalogListProps {
  state: RemoteQueryState<WorkCatalog>;
  canSeePrices: boolean;
  chosenId: string | null;
  onChoose: (productId: string) => void;
}

/** Lets a service or a product be searched and chosen. */
export function CatalogList({ state, canSeePrices, chosenId, onChoose }: CatalogListProps) {
  const [search, setSearch] = useState('');
  return (
    <View style={styles.list}>
      <PosTextInput
        accessibilityLabel="Cerca un articolo"
        placeholder="Cerca"
        autoCapitalize="none"
        autoCorrect={false}
        value={search}
        onChangeText={setSearch}
      />
      {state.status === 'loading' && <PosText tone="muted">Carico il catalogo…</PosText>}
      {state.status === 'error' && <ErrorBanner error={state.error} />}
      {state.status === 'ready' && state.data.priceListMissing && (
        <PosText tone="muted">
          Per questa sede non c&apos;è il listino degli interventi: chiedi all&apos;ufficio.
        </PosText>
      )}
      {state.status === 'ready' && !state.data.priceListMissing && (
        <FlatList
          data={named(state.data.items, search)}
          keyExtractor={({ productId }) => productId}
          keyboardShouldPersistTaps="handled"
          ListEmptyComponent={<PosText tone="muted">Nessun articolo trovato.</PosText>}
          renderItem={({ item: { productId, name, unitPriceCents } }) => (
            <RadioRow
              label={name}
              caption={canSeePrices && unitPriceCents !== null ? formatCents(unitPriceCents) : null}
              on={productId === chosenId}
              onPress={() => onChoose(productId)}
            />
          )}
          style={styles.found}
        />
      )}
    </View>
  );
}

/** As high with one item as with thirty: the field must not move away from whoever types in it. */
const FOUND_DP = 280;

const styles = StyleSheet.create({
  list: { flexShrink: 1, gap: spacing.sm },
  found: { flexGrow: 0, flexShrink: 1, flexBasis: FOUND_DP },
});

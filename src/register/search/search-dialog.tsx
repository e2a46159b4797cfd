import { memo, useDeferredValue, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import type { SalesChannel } from '../../api/schema-enums';
import { productCell } from '../../menu/tiles/product-cell';
import type { CatalogProduct } from '../../store/catalogue/records';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { useKeyboardVisible } from '../../ui/kit/keyboard-visible';
import { useIsPhone } from '../../ui/kit/screen-class';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing, stroke } from '../../ui/kit/theme';
import { filterProductsByQuery } from './filter-products';

export interface SearchDialogProps {
  channel: SalesChannel;
  /** What it sells. */
  products: readonly CatalogProduct[];
  /** Why nothing can be added to the order. */
  writeReason?: string;
  onPick(productId: string): void;
  onDismiss(): void;
}

const PLACEHOLDER = 'Scrivi il nome del prodotto';

/** Finds a product by a part of its name. It exists only while it is open. */
export function SearchDialog({ channel, products, writeReason, onPick, onDismiss }: SearchDialogProps) {
  const [typed, setTyped] = useState('');
  const isTyping = useKeyboardVisible();
  const compact = useIsPhone() && isTyping;
  return (
    <PosDialog
      visible
      title="Cerca prodotto"
      scrollable={false}
      compact={compact}
      onDismiss={onDismiss}
      cancel={!compact && <PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      <View style={styles.search}>
        <PosTextInput
          autoFocus
          autoCapitalize="none"
          autoCorrect={false}
          returnKeyType="search"
          accessibilityLabel={PLACEHOLDER}
          placeholder={PLACEHOLDER}
          value={typed}
          onChangeText={setTyped}
        />
        {/* The letters come first: what they find is drawn as soon as the till has a moment. */}
        <FoundProducts query={useDeferredValue(typed)} {...{ channel, products, writeReason, onPick }} />
      </View>
    </PosDialog>
  );
}

type FoundProductsProps = Pick<SearchDialogProps, 'channel' | 'products' | 'writeReason' | 'onPick'> & {
  query: string;
};

const FoundProducts = memo(function FoundProducts({ query, products, ...row }: FoundProductsProps) {
  const { rows, truncatedCount } = filterProductsByQuery(products, query);
  return (
    <FlatList
      data={rows}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <FoundProduct product={item} {...row} />}
      extraData={row.writeReason}
      initialNumToRender={7}
      maxToRenderPerBatch={4}
      windowSize={3}
      keyboardShouldPersistTaps="handled"
      style={styles.found}
      ListEmptyComponent={
        <PosText tone="muted">
          {query.trim() === ''
            ? 'Scrivi qualche lettera per cercare nel listino di questo canale.'
            : 'Nessun prodotto con questo nome su questo canale.'}
        </PosText>
      }
      ListFooterComponent={
        truncatedCount > 0 ? (
          <PosText variant="caption" tone="muted" style={styles.more}>
            {`E altri ${truncatedCount}: scrivi qualcosa in più per restringere la ricerca.`}
          </PosText>
        ) : undefined
      }
    />
  );
});

type FoundProductProps = Pick<SearchDialogProps, 'channel' | 'writeReason' | 'onPick'> & { product: CatalogProduct };

/** Stays as it is while the next letter is typed. */
const FoundProduct = memo(function FoundProduct({ product, channel, writeReason, onPick }: FoundProductProps) {
  const { name, caption, reason, onPress } = productCell(product, channel, onPick);
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <PosText weight="medium" numberOfLines={2}>
          {name}
        </PosText>
        {caption !== null && (
          <PosText variant="caption" tone="muted" numberOfLines={1}>
            {caption}
          </PosText>
        )}
      </View>
      <PosButton label="Batti" disabledReason={writeReason ?? reason} onPress={onPress} />
    </View>
  );
});

/** As high with one product as with thirty: the field must not move away from whoever types in it. */
const FOUND_DP = 400;

const styles = StyleSheet.create({
  search: { flexShrink: 1, gap: spacing.md },
  found: { flexGrow: 0, flexShrink: 1, flexBasis: FOUND_DP },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingVertical: spacing.sm,
    borderBottomWidth: stroke.thin,
    borderColor: colors.hairline,
  },
  texts: { flex: 1 },
  more: { marginTop: spacing.md },
});

import { StyleSheet, View } from 'react-native';
import type { OnlinePrice, OnlineProduct } from '../../../../api/operations/menu/menu-edit';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosPressable } from '../../../../ui/kit/controls/pos-pressable';
import { Field } from '../../../../ui/kit/forms/field';
import { MIN_TARGET_DP } from '../../../../ui/kit/sizes';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, shape, spacing, stroke } from '../../../../ui/kit/theme';
import { AT_WORK } from '../../rules/off-reasons';
import { priceCentsText } from '../../rules/prices';

export interface SimilarProduct {
  product: OnlineProduct;
  /** On the order's channel. */
  price: OnlinePrice | null;
  /** It may join the category that the new product is for. */
  canJoin: boolean;
}

interface SimilarProductsProps {
  found: readonly SimilarProduct[];
  busy: boolean;
  onOpen(similar: SimilarProduct): void;
  onJoin(productId: string): void;
}

/** What the new product may be the double of. */
export const SimilarProducts = ({ found, busy, onOpen, onJoin }: SimilarProductsProps) => (
  <Field label="Già a catalogo" tone="muted">
    {found.map((similar) => {
      const { product, price, canJoin } = similar;
      return (
        <View key={product.id} style={styles.row}>
          <PosPressable
            accessibilityRole="button"
            accessibilityLabel={`Apri ${product.name}`}
            onPress={() => onOpen(similar)}
            style={styles.product}
          >
            <PosText weight="medium" numberOfLines={1}>
              {product.name}
            </PosText>
            {price?.priceCents != null && (
              <PosText variant="caption" tone="muted">{`€ ${priceCentsText(price.priceCents)}`}</PosText>
            )}
          </PosPressable>
          {canJoin && (
            <PosButton
              label="Aggiungi"
              variant="outlined"
              color="neutral"
              disabledReason={busy ? AT_WORK : undefined}
              onPress={() => onJoin(product.id)}
            />
          )}
        </View>
      );
    })}
  </Field>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.xs,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: shape.tile,
  },
  product: { flex: 1, minHeight: MIN_TARGET_DP, justifyContent: 'center', paddingHorizontal: spacing.sm },
});

import { useState, type Ref } from 'react';
import { ScrollView, StyleSheet, View, type ViewInstance } from 'react-native';
import type { CatalogCategory, CatalogProduct } from '../../../store/catalogue/records';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { useProductTileHeight } from '../../tiles/product-tile';
import { ZoneText } from '../../tiles/register-appearance';
import { ScrollPlace } from '../sortable/scroll-place';
import { SortableTiles } from '../sortable/sortable-tiles';
import type { GripHost } from '../sortable/tile-grip';
import { useSoughtTile } from '../sortable/use-sought-tile';
import { AddTile } from './add-tile';
import { ProductEditTile } from './product-edit-tile';

export interface EditedSection {
  /** Null for what stands in the category itself. */
  title: string | null;
  category: CatalogCategory;
  products: readonly CatalogProduct[];
}

interface ProductSectionsProps {
  sections: readonly EditedSection[];
  columns: number;
  /** The product that is being changed, and the category it was opened in. */
  selected: { productId: string; categoryId: string } | null;
  canDrag: boolean;
  hasGrips: boolean;
  /** The product that the operator came for, and that has to be in sight. */
  pressed: { productId: string; categoryId: string } | null;
  onPressedShown(): void;
  onPress?: (product: CatalogProduct, category: CatalogCategory) => void;
  onCreate(category: CatalogCategory): void;
  onSort(category: CatalogCategory, order: readonly string[]): void;
}

/** The products of a category and of those under it, each in a grid that can be sorted. */
export function ProductSections(props: ProductSectionsProps) {
  const { sections, columns, onPressedShown } = props;
  const [place] = useState(() => new ScrollPlace('y'));
  const [width, setWidth] = useState(0);
  const isMeasured = width > 0;
  // The row above it stays in sight, so that it is seen where the product stands.
  const rowHeight = useProductTileHeight() + spacing.sm;
  const { content, tile } = useSoughtTile(place, rowHeight, isMeasured, onPressedShown);

  const tileWidth = Math.floor((width - spacing.sm * (columns + 1)) / columns);
  return (
    <ZoneText zone="products">
      <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)} style={styles.fill}>
        <ScrollView {...place.scroller} keyboardShouldPersistTaps="handled">
          <View ref={content} style={styles.sections}>
            {isMeasured &&
              sections.map((section) => (
                <Section key={section.category.id} {...{ ...props, section, place, tileWidth, pressedTile: tile }} />
              ))}
          </View>
        </ScrollView>
      </View>
    </ZoneText>
  );
}

interface SectionProps extends Omit<ProductSectionsProps, 'sections' | 'onPressedShown'> {
  section: EditedSection;
  place: ScrollPlace;
  tileWidth: number;
  pressedTile: Ref<ViewInstance>;
}

function Section({ section, place, tileWidth, pressedTile, ...grid }: SectionProps) {
  const { title, category, products } = section;
  const { columns, selected, pressed, onPress } = grid;
  const minHeight = useProductTileHeight();
  const byId = new Map(products.map((product) => [product.id, product]));
  const renderTile = (id: string, grip: GripHost | null) => {
    const product = byId.get(id);
    return (
      product && (
        <ProductEditTile
          product={product}
          grip={grip}
          widthDp={tileWidth}
          selected={selected?.productId === id && selected.categoryId === category.id}
          hasGrip={grid.hasGrips}
          onPress={onPress && (() => onPress(product, category))}
        />
      )
    );
  };
  return (
    <Stack>
      {title !== null && <PosText weight="medium">{title}</PosText>}
      <SortableTiles
        ids={products.map(({ id }) => id)}
        grid={{ columns, tileWidth }}
        scroll={place}
        renderTile={renderTile}
        foot={
          <AddTile
            label={`Nuovo prodotto in ${category.name}`}
            text="Nuovo prodotto"
            onPress={() => grid.onCreate(category)}
            style={[styles.tile, { minHeight }]}
          />
        }
        canDrag={grid.canDrag}
        onSort={(order) => grid.onSort(category, order)}
        onRest={(id) => onPress?.(byId.get(id)!, category)}
        sought={pressed?.categoryId === category.id ? { id: pressed.productId, ref: pressedTile } : null}
      />
    </Stack>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  sections: { gap: spacing.md, padding: spacing.sm },
  tile: { flexGrow: 1 },
});

import { useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View, type ScrollViewInstance } from 'react-native';
import type { CatalogCategory, CatalogProduct } from '../../../store/catalogue/records';
import { Tile } from '../../../ui/kit/controls/tile';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { productCell } from '../../tiles/product-cell';
import { useProductTileHeight } from '../../tiles/product-tile';
import { ZoneText } from '../../tiles/register-appearance';
import { ColorStrip, TileName, TilePrice } from '../../tiles/tile-body';
import { ScrollPlace } from '../sortable/scroll-place';
import { SortableTiles } from '../sortable/sortable-tiles';
import { DragGrip, TileGrip, type GripHost } from '../sortable/tile-grip';
import { AddTile } from './add-tile';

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
  /** With another one the tiles stand as the menu has them. */
  sortKey: string;
  hasGrips: boolean;
  /** The product that the operator came for, and that has to be in sight. */
  takePressedProduct(categoryId: string): string | null;
  onPress?: (product: CatalogProduct, category: CatalogCategory) => void;
  onCreate(category: CatalogCategory): void;
  onSort(category: CatalogCategory, order: readonly string[]): void;
}

/** The products of a category and of those under it, each in a grid that can be sorted. */
export function ProductSections({ sections, takePressedProduct, ...grid }: ProductSectionsProps) {
  const view = useRef<ScrollViewInstance>(null);
  const [place] = useState(() => new ScrollPlace('y', (y) => view.current?.scrollTo({ y, animated: false })));
  return (
    <ZoneText zone="products">
      <ScrollView
        ref={view}
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={16}
        onLayout={({ nativeEvent }) => void (place.size = nativeEvent.layout.height)}
        onContentSizeChange={(_width, height) => void (place.length = height)}
        onScroll={({ nativeEvent }) => void (place.offset = nativeEvent.contentOffset.y)}
        style={styles.fill}
        contentContainerStyle={styles.sections}
      >
        {sections.map((section) => (
          <Section
            key={section.category.id}
            {...grid}
            section={section}
            place={place}
            pressedId={() => takePressedProduct(section.category.id)}
            showFrom={(y) => view.current?.scrollTo({ y, animated: false })}
          />
        ))}
      </ScrollView>
    </ZoneText>
  );
}

interface SectionProps extends Omit<ProductSectionsProps, 'sections' | 'takePressedProduct'> {
  section: EditedSection;
  place: ScrollPlace;
  pressedId(): string | null;
  showFrom(y: number): void;
}

function Section({ section, place, pressedId, showFrom, ...grid }: SectionProps) {
  const { title, category, products } = section;
  const { selected, hasGrips, onPress } = grid;
  const minHeight = useProductTileHeight();
  const tops = useRef({ section: null as number | null, grid: null as number | null });
  const [anchor] = useState(() => ({ id: pressedId(), top: null as number | null }));
  const byId = new Map(products.map((product) => [product.id, product]));

  /** The row above it stays in sight, so that it is seen where the product stands. */
  function showAnchor(): void {
    const { section: sectionTop, grid: gridTop } = tops.current;
    if (anchor.id === null || anchor.top === null || sectionTop === null || gridTop === null) return;
    anchor.id = null;
    showFrom(Math.max(0, sectionTop + gridTop + anchor.top - minHeight - spacing.sm));
  }
  const latest = useRef(showAnchor);
  useLayoutEffect(() => {
    latest.current = showAnchor;
  });

  const renderTile = (id: string, grip: GripHost | null) => {
    const product = byId.get(id);
    if (!product) return null;
    const isSelected = selected?.productId === id && selected.categoryId === category.id;
    const { name, caption, color } = productCell(product, () => {});
    const mark = <DragGrip tone={isSelected ? 'primary' : 'muted'} />;
    return (
      <>
        <Tile
          tone={isSelected ? 'primary' : 'neutral'}
          selected={isSelected}
          onPress={onPress && (() => onPress(product, category))}
          style={[{ minHeight }, hasGrips && styles.besideGrip]}
        >
          <TileName name={name} ink="default" lines={2} />
          {caption !== null && <TilePrice price={caption} ink="default" />}
          <ColorStrip color={color} />
        </Tile>
        {hasGrips &&
          (grip ? (
            <TileGrip id={id} host={grip} style={styles.grip}>
              {mark}
            </TileGrip>
          ) : (
            <View style={styles.grip}>{mark}</View>
          ))}
      </>
    );
  };
  return (
    <View
      onLayout={({ nativeEvent }) => {
        tops.current.section = nativeEvent.layout.y;
        latest.current();
      }}
      style={styles.section}
    >
      {title !== null && <PosText weight="medium">{title}</PosText>}
      <View
        onLayout={({ nativeEvent }) => {
          tops.current.grid = nativeEvent.layout.y;
          latest.current();
        }}
      >
        <SortableTiles
          key={grid.sortKey}
          ids={products.map(({ id }) => id)}
          columns={grid.columns}
          scroll={place}
          start={() => (tops.current.section ?? 0) + (tops.current.grid ?? 0)}
          renderTile={renderTile}
          foot={
            <AddTile
              label={`Nuovo prodotto in ${category.name}`}
              text="Nuovo prodotto"
              onPress={() => grid.onCreate(category)}
              style={{ minHeight }}
            />
          }
          canDrag={grid.canDrag}
          onSort={(order) => grid.onSort(category, order)}
          onTileLayout={(id, top) => {
            if (id !== anchor.id) return;
            anchor.top = top;
            latest.current();
          }}
        />
      </View>
    </View>
  );
}

const GRIP_DP = 36;

const styles = StyleSheet.create({
  fill: { flex: 1 },
  sections: { gap: spacing.md, padding: spacing.sm },
  section: { gap: spacing.sm },
  besideGrip: { paddingHorizontal: GRIP_DP - spacing.sm },
  grip: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: GRIP_DP,
    height: GRIP_DP,
    alignItems: 'center',
    justifyContent: 'center',
  },
});

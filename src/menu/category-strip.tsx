import { memo } from 'react';
import { FlatList, StyleSheet, type ViewStyle } from 'react-native';
import type { CatalogCategory } from '../store/catalogue/records';
import { Tile } from '../ui/kit/controls/tile';
import { useMovedRowsShield } from '../ui/kit/double-tap-shield';
import { colors, spacing, stroke } from '../ui/kit/theme';
import type { CategoryNode } from './category-tree';
import { useRegisterTileStyle, ZoneText } from './tiles/register-appearance';
import { ColorStrip, TileName } from './tiles/tile-body';
import { menuTileLook } from './tiles/tile-look';

interface CategoryStripProps {
  tree: readonly CategoryNode[];
  selectedId: string;
  onSelect(categoryId: string): void;
  /** A category is held down. */
  onHold(category: CatalogCategory): void;
}

export const CategoryStrip = memo(function CategoryStrip({ tree, selectedId, ...handlers }: CategoryStripProps) {
  const shieldOf = useMovedRowsShield(tree.map(({ category }) => category.id));
  return (
    <ZoneText zone="categories">
      <FlatList
        horizontal
        data={tree}
        keyExtractor={({ category }) => category.id}
        renderItem={({ item: { category } }) => (
          <CategoryTile
            category={category}
            selected={category.id === selectedId}
            shield={shieldOf(category.id)}
            {...handlers}
          />
        )}
        extraData={selectedId}
        // A large menu has a hundred: each one drawn is a part of the time that the register takes to open.
        initialNumToRender={8}
        windowSize={3}
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        style={styles.strip}
        contentContainerStyle={styles.tiles}
      />
    </ZoneText>
  );
});

interface CategoryTileProps extends Pick<CategoryStripProps, 'onSelect' | 'onHold'> {
  category: CatalogCategory;
  selected: boolean;
  shield: ViewStyle | undefined;
}

const CategoryTile = memo(function CategoryTile({ category, selected, shield, onSelect, onHold }: CategoryTileProps) {
  const { id, name, color } = category;
  const look = menuTileLook({ style: useRegisterTileStyle('categories'), color, selected, off: false });
  return (
    <Tile
      variant={look.variant}
      tone={look.tone}
      selected={selected}
      onPress={() => onSelect(id)}
      onLongPress={() => onHold(category)}
      style={[look.box, shield]}
    >
      <TileName name={name} ink={look.ink} lines={1} />
      {look.band && <ColorStrip color={color} />}
    </Tile>
  );
});

const styles = StyleSheet.create({
  strip: { flexGrow: 0, borderBottomWidth: stroke.thin, borderColor: colors.hairline },
  tiles: { gap: spacing.sm, padding: spacing.sm },
});

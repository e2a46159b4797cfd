import { memo } from 'react';
import { FlatList, StyleSheet } from 'react-native';
import type { CatalogCategory } from '../store/catalogue/records';
import { Tile } from '../ui/kit/controls/tile';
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
  return (
    <ZoneText zone="categories">
      <FlatList
        horizontal
        data={tree}
        keyExtractor={({ category }) => category.id}
        renderItem={({ item: { category } }) => (
          <CategoryTile category={category} selected={category.id === selectedId} {...handlers} />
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
}

const CategoryTile = memo(function CategoryTile({ category, selected, onSelect, onHold }: CategoryTileProps) {
  const { id, name, color } = category;
  const look = menuTileLook({ style: useRegisterTileStyle('categories'), color, selected, off: false });
  return (
    <Tile
      variant={look.variant}
      tone={look.tone}
      selected={selected}
      onPress={() => onSelect(id)}
      onLongPress={() => onHold(category)}
      style={look.box}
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

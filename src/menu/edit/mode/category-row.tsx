import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { CatalogCategory } from '../../../store/catalogue/records';
import { Tile } from '../../../ui/kit/controls/tile';
import { Row } from '../../../ui/kit/layout/row';
import { scaledFontSize } from '../../../ui/kit/text/text-scale';
import { colors, fontSize, line, spacing, stroke } from '../../../ui/kit/theme';
import { useZoneTextScale, ZoneText } from '../../tiles/register-appearance';
import { ColorStrip, TileName } from '../../tiles/tile-body';
import { ScrollPlace } from '../sortable/scroll-place';
import { SortableTiles } from '../sortable/sortable-tiles';
import { DragGrip, TileGrip, type GripHost } from '../sortable/tile-grip';
import { useSoughtTile } from '../sortable/use-sought-tile';
import { AddTile } from './add-tile';

interface CategoryRowProps {
  categories: readonly CatalogCategory[];
  selectedId: string | null;
  canDrag: boolean;
  onPress(category: CatalogCategory): void;
  onLongPress(category: CatalogCategory): void;
  onSort(order: readonly string[]): void;
  /** Absent for whoever may not make a new one. */
  onCreate?: () => void;
}

/** The categories of the menu, also those that hold nothing yet. The selected one can be dragged. */
export function CategoryRow({ categories, selectedId, onCreate, ...row }: CategoryRowProps) {
  const [place] = useState(() => new ScrollPlace('x'));
  const { content, tile } = useSoughtTile(place, spacing.lg);
  const minHeight =
    line(scaledFontSize(fontSize.body, useZoneTextScale('categories'))) + 2 * (spacing.xs + spacing.sm + stroke.thick);
  const byId = new Map(categories.map((category) => [category.id, category]));

  const renderTile = (id: string, grip: GripHost | null) => {
    const category = byId.get(id);
    if (!category) return null;
    const selected = id === selectedId;
    const name = (
      <Row center gap="xs">
        {selected && row.canDrag && <DragGrip />}
        <TileName name={category.name} ink="default" lines={1} />
      </Row>
    );
    return (
      <Tile
        variant="soft"
        tone={selected ? 'primary' : 'neutral'}
        selected={selected}
        onPress={() => row.onPress(category)}
        onLongPress={() => row.onLongPress(category)}
        style={[styles.tile, { minHeight }]}
      >
        {selected && grip ? (
          <TileGrip id={id} host={grip}>
            {name}
          </TileGrip>
        ) : (
          name
        )}
        <ColorStrip color={category.color} />
      </Tile>
    );
  };
  return (
    <ZoneText zone="categories">
      <ScrollView
        {...place.scroller}
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        style={styles.row}
        contentContainerStyle={styles.tiles}
      >
        <View ref={content}>
          <SortableTiles
            ids={categories.map(({ id }) => id)}
            grid={null}
            scroll={place}
            renderTile={renderTile}
            foot={
              onCreate && (
                <AddTile
                  label="Nuova categoria"
                  text="Categoria"
                  onPress={onCreate}
                  style={[styles.tile, { minHeight }]}
                />
              )
            }
            canDrag={row.canDrag}
            onSort={row.onSort}
            onRest={(id) => row.onLongPress(byId.get(id)!)}
            sought={selectedId === null ? null : { id: selectedId, ref: tile }}
          />
        </View>
      </ScrollView>
    </ZoneText>
  );
}

const styles = StyleSheet.create({
  tile: { flexGrow: 1 },
  row: { flexGrow: 0, borderBottomWidth: stroke.thin, borderColor: colors.hairline },
  tiles: { padding: spacing.sm },
});

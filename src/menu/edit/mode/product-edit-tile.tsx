import { PixelRatio, StyleSheet, View } from 'react-native';
import type { CatalogProduct } from '../../../store/catalogue/records';
import { Tile } from '../../../ui/kit/controls/tile';
import { scaledFontSize } from '../../../ui/kit/text/text-scale';
import { fontSize, spacing, stroke } from '../../../ui/kit/theme';
import { smallerNameSize } from '../../tiles/name-size';
import { productCell } from '../../tiles/product-cell';
import { useProductTileHeight } from '../../tiles/product-tile';
import { useZoneTextScale } from '../../tiles/register-appearance';
import { ColorStrip, TileName, TilePrice } from '../../tiles/tile-body';
import { DragGrip, TileGrip, type GripHost } from '../sortable/tile-grip';

interface ProductEditTileProps {
  product: CatalogProduct;
  selected: boolean;
  widthDp: number;
  hasGrip: boolean;
  /** Null while it can't be dragged. */
  grip: GripHost | null;
  onPress?: () => void;
}

/** A product that is there to be changed, and not to be sold. */
export function ProductEditTile({ product, selected, widthDp, hasGrip, grip, onPress }: ProductEditTileProps) {
  const { name, caption, color } = productCell(product, 'dine_in', () => {});
  const usualSize = scaledFontSize(fontSize.body, useZoneTextScale('products'));
  const nameWidth = widthDp - spacing.sm - (hasGrip ? GRIP_DP : spacing.sm) - 2 * stroke.thick;
  const minHeight = useProductTileHeight();
  const mark = <DragGrip tone={selected ? 'primary' : 'muted'} />;
  return (
    <>
      <Tile
        tone={selected ? 'primary' : 'neutral'}
        selected={selected}
        onPress={onPress}
        style={[styles.tile, { minHeight }, hasGrip && styles.besideGrip]}
      >
        <TileName
          name={name}
          ink="default"
          lines={4}
          size={smallerNameSize(name, usualSize, nameWidth / PixelRatio.getFontScale())}
        />
        {caption !== null && <TilePrice price={caption} ink="default" />}
        <ColorStrip color={color} />
      </Tile>
      {hasGrip &&
        (grip ? (
          <TileGrip id={product.id} host={grip} style={styles.grip}>
            {mark}
          </TileGrip>
        ) : (
          <View style={styles.grip}>{mark}</View>
        ))}
    </>
  );
}

const GRIP_DP = 28;
/** Reaches further down than it looks, for a thumb. */
const GRIP_HEIGHT_DP = 44;

const styles = StyleSheet.create({
  tile: { flexGrow: 1 },
  besideGrip: { paddingRight: GRIP_DP },
  grip: { position: 'absolute', top: 0, right: 0, width: GRIP_DP, height: GRIP_HEIGHT_DP, justifyContent: 'center' },
});

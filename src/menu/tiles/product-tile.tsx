import { memo } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';
import { Tile } from '../../ui/kit/controls/tile';
import { scaledFontSize } from '../../ui/kit/text/text-scale';
import { fontSize, line, spacing, stroke } from '../../ui/kit/theme';
import type { ProductCell } from './product-cell';
import { useRegisterTileStyle, useZoneTextScale } from './register-appearance';
import { ColorStrip, TileName, TilePrice } from './tile-body';
import { menuTileLook } from './tile-look';

/** Room for the name, the price and a colour. */
export function useProductTileHeight(): number {
  const name = line(scaledFontSize(fontSize.body, useZoneTextScale('products')));
  const price = line(scaledFontSize(fontSize.caption, useZoneTextScale('productPrices')));
  return name + price + 2 * (spacing.xs + spacing.sm + stroke.thin);
}

interface ProductTileProps {
  cell: ProductCell;
  /** Why nothing can be added to the order, whatever the product. */
  offReason: string | undefined;
  /** Of a name that is too wide at the usual size. */
  nameSize: number | undefined;
  /** Keeps taps off a product that has just come there by itself. */
  shield: ViewStyle | undefined;
}

/** What its edges take off the width of a tile. */
export const TILE_SIDES_DP = 2 * (spacing.sm + stroke.thin);

export const ProductTile = memo(function ProductTile({
  cell,
  offReason = cell.reason,
  nameSize,
  shield,
}: ProductTileProps) {
  const { name, caption, color, onPress, onLongPress } = cell;
  const off = offReason !== undefined;
  const look = menuTileLook({ style: useRegisterTileStyle('products'), color, selected: false, off });
  const minHeight = useProductTileHeight();
  return (
    <Tile
      variant={look.variant}
      tone={look.tone}
      disabledReason={offReason}
      onPress={onPress}
      onLongPress={onLongPress}
      style={[styles.tile, { minHeight }, look.box, shield]}
    >
      {/* On a phone only the last line tells «Birra artigianale IPA» from «Birra artigianale blanche». */}
      <TileName name={name} ink={look.ink} lines={4} size={nameSize} />
      {caption !== null && <TilePrice price={caption} ink={look.ink} />}
      {look.band && <ColorStrip color={color} />}
    </Tile>
  );
});

const styles = StyleSheet.create({ tile: { flex: 1 } });

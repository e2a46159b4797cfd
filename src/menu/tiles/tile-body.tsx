import { StyleSheet, View } from 'react-native';
import { PosText } from '../../ui/kit/text/pos-text';
import { line, spacing } from '../../ui/kit/theme';
import { ZoneText } from './register-appearance';
import { isTileColor, type MenuTileLook } from './tile-look';

interface TileNameProps {
  name: string;
  ink: MenuTileLook['ink'];
  /** How many it may take. */
  lines: number;
  /** In place of the usual one. */
  size?: number;
}

export function TileName({ name, ink, lines, size }: TileNameProps) {
  return (
    <PosText
      weight="medium"
      numberOfLines={lines}
      tone={ink}
      style={[styles.name, size !== undefined && { fontSize: size, lineHeight: line(size) }]}
    >
      {name}
    </PosText>
  );
}

export function TilePrice({ price, ink }: { price: string; ink: MenuTileLook['ink'] }) {
  return (
    <ZoneText zone="productPrices">
      <PosText variant="caption" numberOfLines={1} tone={ink === 'onAccent' ? ink : 'muted'}>
        {price}
      </PosText>
    </ZoneText>
  );
}

/** The colour that the business gave a product or a category. */
export function ColorStrip({ color }: { color: string | null }) {
  return isTileColor(color) ? <View style={[styles.strip, { backgroundColor: color }]} /> : null;
}

const styles = StyleSheet.create({
  name: { textAlign: 'center' },
  strip: { alignSelf: 'stretch', height: spacing.xs, marginTop: spacing.xs, borderRadius: spacing.xs / 2 },
});

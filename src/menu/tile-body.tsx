import { StyleSheet, View } from 'react-native';
import { ZoneText } from '../register/appearance/register-appearance';
import { PosText } from '../ui/kit/text/pos-text';
import { spacing } from '../ui/kit/theme';
import { isTileColor, type MenuTileLook } from './tile-look';

export function TileName({ name, ink }: { name: string; ink: MenuTileLook['ink'] }) {
  return (
    <PosText weight="medium" numberOfLines={1} tone={ink}>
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
  strip: { alignSelf: 'stretch', height: spacing.xs, marginTop: spacing.xs, borderRadius: spacing.xs / 2 },
});

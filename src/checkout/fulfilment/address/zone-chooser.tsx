import { StyleSheet, View } from 'react-native';
import { ruleText } from '../../../sync/refusals/rule-text';
import { Tile } from '../../../ui/kit/controls/tile';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import type { FulfillmentFacts } from '../fulfillment-facts';

interface ZoneChooserProps extends Pick<FulfillmentFacts, 'isZoneLocked' | 'zone' | 'zones'> {
  onChoose(zoneId: string): void;
}

/** For an address that doesn't tell its zone. */
export function ZoneChooser({ zones, zone, isZoneLocked, onChoose }: ZoneChooserProps) {
  const reason = isZoneLocked ? ruleText('delivery_fee_already_paid') : null;
  return (
    <View style={styles.zones}>
      <PosText variant="caption" tone="muted">
        Zona
      </PosText>
      <View style={styles.tiles}>
        {zones.map(({ id, name }) => (
          <Tile key={id} selected={id === zone?.id} disabledReason={reason} reasonHidden onPress={() => onChoose(id)}>
            <PosText tone={isZoneLocked ? 'muted' : 'default'}>{name}</PosText>
          </Tile>
        ))}
      </View>
      {reason && <PosText variant="caption">{reason}</PosText>}
      {zone && <PosText variant="caption">{`Zona scelta: ${zone.name}`}</PosText>}
    </View>
  );
}

const styles = StyleSheet.create({
  zones: { gap: spacing.xs },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
});

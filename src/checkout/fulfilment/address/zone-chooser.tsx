import { ruleText } from '../../../sync/refusals/rule-text';
import { Tile } from '../../../ui/kit/controls/tile';
import { Field } from '../../../ui/kit/forms/field';
import { Row } from '../../../ui/kit/layout/row';
import { PosText } from '../../../ui/kit/text/pos-text';
import type { FulfillmentFacts } from '../fulfillment-facts';

interface ZoneChooserProps extends Pick<FulfillmentFacts, 'isZoneLocked' | 'zone' | 'zones'> {
  onChoose(zoneId: string): void;
}

/** For an address that doesn't tell its zone. */
export function ZoneChooser({ zones, zone, isZoneLocked, onChoose }: ZoneChooserProps) {
  const reason = isZoneLocked ? ruleText('delivery_fee_already_paid') : null;
  return (
    <Field label="Zona" tone="muted">
      <Row wrap>
        {zones.map(({ id, name }) => (
          <Tile key={id} selected={id === zone?.id} disabledReason={reason} reasonHidden onPress={() => onChoose(id)}>
            <PosText tone={isZoneLocked ? 'muted' : 'default'}>{name}</PosText>
          </Tile>
        ))}
      </Row>
      {reason && <PosText variant="caption">{reason}</PosText>}
      {zone && <PosText variant="caption">{`Zona scelta: ${zone.name}`}</PosText>}
    </Field>
  );
}

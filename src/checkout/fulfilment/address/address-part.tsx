import { StyleSheet, type TextInputProps } from 'react-native';
import { FormField } from '../../../customers/form/form-field';
import { formatCents } from '../../../domain/money/cents';
import { PosIconButton } from '../../../ui/kit/controls/pos-icon-button';
import { Tile } from '../../../ui/kit/controls/tile';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosIcon } from '../../../ui/kit/text/pos-icon';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { AddressFields } from './address-fields';
import { addressLines, settledZoneText } from './address-texts';
import { askEditAddress, askNewAddress } from '../customer-pages';
import { addressTextOf, chooseZoneManually, goTo, typeAddress, type FulfillmentDraft } from '../fulfillment-draft';
import type { FulfillmentFacts, ShownAddress } from '../fulfillment-facts';
import type { FulfillmentForm } from '../fulfillment-form';
import { ZoneChooser } from './zone-chooser';

interface AddressPartProps {
  form: FulfillmentForm;
  draft: FulfillmentDraft;
  facts: FulfillmentFacts;
  focus: Pick<TextInputProps, 'onBlur' | 'onFocus'>;
}

/** Where the order goes, and what that costs. */
export function AddressPart({ form, draft, facts, focus }: AddressPartProps) {
  const settled = facts.customer && settledZoneText(facts);
  return (
    <Stack>
      <PosText weight="medium">Indirizzo di consegna</PosText>
      {facts.customer ? (
        <KnownAddresses form={form} draft={draft} facts={facts} />
      ) : (
        <AddressFields value={draft} onChange={(typed) => form.edit(typeAddress(draft, typed, facts))} {...focus} />
      )}
      {settled ? (
        <PosText variant="caption">{settled}</PosText>
      ) : (
        facts.zones.length > 0 && (
          <ZoneChooser {...facts} onChoose={(zoneId) => form.edit(chooseZoneManually(draft, zoneId))} />
        )
      )}
      <FormField
        label="Note per il corriere"
        multiline
        value={draft.notes}
        onChangeText={(notes) => form.edit({ notes })}
        {...focus}
      />
      {facts.missingCents !== null && (
        <PosText tone="danger">{`Sotto il minimo di questa zona: mancano ${formatCents(facts.missingCents)}.`}</PosText>
      )}
    </Stack>
  );
}

function KnownAddresses({ form, draft, facts }: Omit<AddressPartProps, 'focus'>) {
  const choose = (address: ShownAddress) => form.edit(goTo(draft, address.id, addressTextOf(address), facts));
  return (
    <Stack>
      {facts.addresses.map((address) => {
        const { door, place } = addressLines(address);
        return (
          <Row key={address.id} gap="xs" center>
            <Tile
              selected={address === facts.address}
              accessibilityLabel={`${door}, ${place}`}
              onPress={() => choose(address)}
              style={styles.address}
            >
              <PosText weight="medium">{door}</PosText>
              <PosText variant="caption" tone="muted">
                {place}
              </PosText>
            </Tile>
            <PosIconButton icon="pen-line" label="Modifica indirizzo" onPress={() => askEditAddress(form, address)} />
          </Row>
        );
      })}
      <Tile accessibilityLabel="Nuovo indirizzo" onPress={() => askNewAddress(form)} style={styles.add}>
        <PosIcon name="plus" />
        <PosText>Nuovo indirizzo</PosText>
      </Tile>
    </Stack>
  );
}

const styles = StyleSheet.create({
  address: { flex: 1, alignItems: 'flex-start', paddingHorizontal: spacing.md },
  add: { flexDirection: 'row', gap: spacing.sm },
});

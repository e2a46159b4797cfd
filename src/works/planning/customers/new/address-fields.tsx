import { useState } from 'react';
import { ChoiceDialog } from '../../form/choice/choice-dialog';
import { countryChoices, countryLabel, provinceChoices, provinceLabel } from '../../form/choice/places';
import { Field } from '../../form/field';
import { SelectField } from '../../form/select-field';
import { withCountry, type AddressDraft } from './address-draft';
import { FieldRow, TypedField } from './typed-field';

interface AddressFieldsProps {
  address: AddressDraft;
  onChange: (address: AddressDraft) => void;
  /** Marks what an address can't do without. */
  required?: boolean;
}

const PLACES = {
  province: { title: 'Provincia', choices: provinceChoices },
  country: { title: 'Paese', choices: countryChoices },
} as const;

export function AddressFields({ address, onChange, required = false }: AddressFieldsProps) {
  const [choosing, setChoosing] = useState<keyof typeof PLACES | null>(null);
  const typed = (name: keyof AddressDraft) => ({
    value: address[name],
    onChangeText: (text: string) => onChange({ ...address, [name]: text }),
  });
  return (
    <>
      <TypedField
        label="Etichetta (facoltativa)"
        accessibilityLabel="Etichetta dell'indirizzo"
        placeholder="es. Sede, Cantiere"
        {...typed('label')}
      />
      <FieldRow parts={[2, 1]}>
        <TypedField label="Via" required={required} {...typed('street')} />
        <TypedField label="Civico" {...typed('houseNumber')} />
      </FieldRow>
      <FieldRow parts={[1, 2]}>
        <TypedField label="CAP" required={required} keyboardType="number-pad" {...typed('postalCode')} />
        <TypedField label="Città" required={required} {...typed('city')} />
      </FieldRow>
      <FieldRow>
        {address.country === 'IT' ? (
          <Field label="Provincia">
            <SelectField
              accessibilityLabel="Provincia"
              value={address.province ? provinceLabel(address.province) : null}
              placeholder="Scegli"
              onPress={() => setChoosing('province')}
            />
          </Field>
        ) : (
          <TypedField label="Provincia" {...typed('province')} />
        )}
        <Field label="Paese">
          <SelectField
            accessibilityLabel="Paese"
            value={address.country ? countryLabel(address.country) : null}
            placeholder="Scegli"
            onPress={() => setChoosing('country')}
          />
        </Field>
      </FieldRow>
      {choosing && (
        <ChoiceDialog
          searchable
          title={PLACES[choosing].title}
          choices={PLACES[choosing].choices()}
          selectedKey={address[choosing]}
          onPick={(code) => {
            onChange(choosing === 'country' ? withCountry(address, code) : { ...address, province: code });
            setChoosing(null);
          }}
          onClose={() => setChoosing(null)}
        />
      )}
    </>
  );
}

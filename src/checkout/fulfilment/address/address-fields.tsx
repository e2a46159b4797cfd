import type { TextInputProps } from 'react-native';
import { FormField } from '../../../customers/form/form-field';
import { Row } from '../../../ui/kit/layout/row';
import type { AddressText } from '../fulfillment-draft';

interface AddressFieldsProps extends Pick<TextInputProps, 'onBlur' | 'onFocus'> {
  value: AddressText;
  onChange(typed: Partial<AddressText>): void;
  withoutProvince?: boolean;
}

export const AddressFields = ({ value, onChange, withoutProvince = false, ...focus }: AddressFieldsProps) => (
  <Row wrap>
    <FormField
      label="Indirizzo"
      parts={3}
      minWidth={200}
      value={value.street}
      onChangeText={(street) => onChange({ street })}
      {...focus}
    />
    <FormField
      label="Civico"
      minWidth={70}
      value={value.houseNumber}
      onChangeText={(houseNumber) => onChange({ houseNumber })}
      {...focus}
    />
    <FormField
      label="CAP"
      minWidth={80}
      keyboardType="number-pad"
      value={value.postalCode}
      onChangeText={(postalCode) => onChange({ postalCode })}
      {...focus}
    />
    <FormField label="Città" parts={2} value={value.city} onChangeText={(city) => onChange({ city })} {...focus} />
    {!withoutProvince && (
      <FormField
        label="Provincia"
        minWidth={70}
        autoCapitalize="characters"
        value={value.province}
        onChangeText={(province) => onChange({ province })}
        {...focus}
      />
    )}
  </Row>
);

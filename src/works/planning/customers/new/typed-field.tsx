import { Children, type ReactNode } from 'react';
import { View } from 'react-native';
import { PosTextInput, type PosTextInputProps } from '../../../../ui/kit/controls/pos-text-input';
import { Row } from '../../../../ui/kit/layout/row';
import { Field } from '../../form/field';

interface TypedFieldProps extends PosTextInputProps {
  label: string;
  required?: boolean;
}

export function TypedField({ label, required = false, ...input }: TypedFieldProps) {
  return (
    <Field label={required ? `${label} *` : label}>
      <PosTextInput accessibilityLabel={label} autoCorrect={false} {...input} />
    </Field>
  );
}

/** Fields next to each other, with their parts of the width. */
export function FieldRow({ parts = [1, 1], children }: { parts?: readonly number[]; children: ReactNode }) {
  return (
    <Row>
      {Children.map(children, (field, index) => (
        <View style={{ flex: parts[index] }}>{field}</View>
      ))}
    </Row>
  );
}

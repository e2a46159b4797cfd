import { StyleSheet } from 'react-native';
import { PosTextInput, type PosTextInputProps } from '../../../../ui/kit/controls/pos-text-input';
import { Field } from '../../../../ui/kit/forms/field';

type NameFieldProps = Pick<PosTextInputProps, 'value' | 'onChangeText' | 'returnKeyType' | 'onSubmitEditing'>;

export const NameField = (field: NameFieldProps) => (
  <Field label="Nome" tone="muted" style={styles.field}>
    <PosTextInput accessibilityLabel="Nome" placeholder="Nome" submitBehavior="submit" {...field} />
  </Field>
);

const styles = StyleSheet.create({ field: { flexGrow: 1, flexBasis: 180 } });

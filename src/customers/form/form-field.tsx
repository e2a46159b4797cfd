import { StyleSheet, type TextInputProps } from 'react-native';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { Field } from '../../ui/kit/forms/field';
import { colors, shape, spacing } from '../../ui/kit/theme';

interface FormFieldProps extends TextInputProps {
  label: string;
  value: string;
  /** Marks the field in which something is wrong or missing. */
  isWrong?: boolean;
  /** Of the room that a row has. */
  parts?: number;
  minWidth?: number;
}

export function FormField({
  label,
  value,
  isWrong = false,
  parts = 1,
  minWidth = 140,
  maxLength,
  ...input
}: FormFieldProps) {
  return (
    <Field
      label={label}
      tone={isWrong ? 'danger' : 'muted'}
      numberOfLines={1}
      style={{ flexGrow: parts, flexBasis: minWidth }}
    >
      <PosTextInput
        {...input}
        accessibilityLabel={label}
        value={value}
        // What is too long already can still be made shorter.
        maxLength={maxLength && Math.max(maxLength, value.length)}
        style={[styles.input, isWrong && styles.wrong]}
      />
    </Field>
  );
}

const styles = StyleSheet.create({
  input: { paddingHorizontal: spacing.sm, borderRadius: shape.field },
  wrong: { borderColor: colors.danger },
});

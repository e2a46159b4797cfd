import { StyleSheet, View, type TextInputProps } from 'react-native';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../ui/kit/theme';

interface FormFieldProps extends TextInputProps {
  label: string;
  value: string;
  /** Marks the field in which something is wrong or missing. */
  isWrong: boolean;
  parts: number;
  minWidth: number;
}

export function FormField({ label, value, isWrong, parts, minWidth, maxLength, ...input }: FormFieldProps) {
  return (
    <View style={{ flexGrow: parts, flexBasis: minWidth, gap: spacing.xs }}>
      <PosText variant="caption" tone={isWrong ? 'danger' : 'muted'} numberOfLines={1}>
        {label}
      </PosText>
      <PosTextInput
        {...input}
        accessibilityLabel={label}
        value={value}
        // What is too long already can still be made shorter.
        maxLength={maxLength && Math.max(maxLength, value.length)}
        style={[styles.input, isWrong && styles.wrong]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  input: { paddingHorizontal: spacing.sm, borderRadius: shape.field },
  wrong: { borderColor: colors.danger },
});

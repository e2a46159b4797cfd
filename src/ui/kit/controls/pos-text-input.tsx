import type { Ref } from 'react';
import { StyleSheet, TextInput, type TextInputInstance, type TextInputProps } from 'react-native';
import { MIN_TARGET_DP } from '../sizes';
import { asOwnTap } from '../own-tap';
import { colors, fontSize, radius, spacing, stroke } from '../theme';

export type PosTextInputProps = TextInputProps & { ref?: Ref<TextInputInstance> };

export function PosTextInput({ multiline = false, style, onChangeText, ...field }: PosTextInputProps) {
  return (
    <TextInput
      placeholderTextColor={colors.muted}
      {...field}
      onChangeText={asOwnTap(onChangeText)}
      multiline={multiline}
      style={[styles.field, multiline && styles.multiline, style]}
    />
  );
}

const styles = StyleSheet.create({
  field: {
    minHeight: MIN_TARGET_DP,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderWidth: stroke.thin,
    borderColor: colors.border,
    borderRadius: radius.full,
    backgroundColor: colors.surface,
    color: colors.text,
    fontSize: fontSize.body,
  },
  multiline: {
    minHeight: 2 * MIN_TARGET_DP,
    padding: spacing.sm,
    paddingHorizontal: spacing.sm,
    borderRadius: radius.lg,
    textAlignVertical: 'top',
  },
});

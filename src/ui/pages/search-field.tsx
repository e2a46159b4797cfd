import { StyleSheet, View } from 'react-native';
import { PosTextInput } from '../kit/controls/pos-text-input';
import { MIN_TARGET_DP } from '../kit/sizes';
import { PosIcon } from '../kit/text/pos-icon';
import { fontSize, spacing } from '../kit/theme';

interface SearchFieldProps {
  value: string;
  onChangeText: (text: string) => void;
  placeholder: string;
}

export function SearchField({ placeholder, ...field }: SearchFieldProps) {
  return (
    <View style={styles.field}>
      <View style={styles.icon}>
        <PosIcon name="search" tone="muted" size="title" />
      </View>
      <PosTextInput
        {...field}
        placeholder={placeholder}
        accessibilityLabel={placeholder}
        autoCapitalize="none"
        autoCorrect={false}
        returnKeyType="search"
        style={styles.input}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  field: { height: MIN_TARGET_DP, justifyContent: 'center' },
  icon: { position: 'absolute', left: spacing.md, zIndex: 1, pointerEvents: 'none' },
  input: { height: MIN_TARGET_DP, paddingLeft: spacing.md + fontSize.title + spacing.sm },
});

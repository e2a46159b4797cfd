import { StyleSheet, View } from 'react-native';
import { PosText } from '../../ui/kit/text/pos-text';
import { radius, spacing } from '../../ui/kit/theme';
import { presentationOf } from './status-presentation';

export function StatusLabel({ status }: { status: string }) {
  const { label, background, foreground } = presentationOf(status);
  return (
    <View style={[styles.chip, { backgroundColor: background }]}>
      <PosText variant="caption" weight="medium" numberOfLines={1} style={{ color: foreground }}>
        {label}
      </PosText>
    </View>
  );
}

const styles = StyleSheet.create({
  chip: { borderRadius: radius.sm, paddingHorizontal: spacing.sm, paddingVertical: spacing.xs / 2 },
});

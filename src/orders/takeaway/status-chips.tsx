import { ScrollView, StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { spacing } from '../../ui/kit/theme';
import type { AwayChannel } from './read-channel-orders';
import { statusFilters, type StatusFilter } from './status-filters';

interface StatusChipsProps {
  channel: AwayChannel;
  value: StatusFilter;
  counts: Partial<Record<StatusFilter, number>>;
  onChange(filter: StatusFilter): void;
}

export const StatusChips = ({ channel, value, counts, onChange }: StatusChipsProps) => (
  <ScrollView
    horizontal
    showsHorizontalScrollIndicator={false}
    style={styles.scroller}
    contentContainerStyle={styles.chips}
  >
    {statusFilters(channel).map(({ id, label }) => (
      <PosButton
        key={id}
        label={[label, counts[id]].filter((part) => part !== undefined).join(' ')}
        shape="pill"
        color={id === value ? 'secondary' : 'neutral'}
        variant={id === value ? 'filled' : 'outlined'}
        onPress={() => onChange(id)}
      />
    ))}
  </ScrollView>
);

const styles = StyleSheet.create({
  scroller: { flex: 1 },
  chips: { gap: spacing.sm, paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
});

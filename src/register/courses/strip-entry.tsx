import { StyleSheet, View } from 'react-native';
import { Tile } from '../../ui/kit/controls/tile';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import type { PresentCourseEntry } from './course-entries';
import type { CourseEntryProps } from './course-entry-props';
import { SentBadge } from './sent-badge';

/** A kind of course as a chip of one line. */
export function StripEntry({ entry, activeId, onPressEntry, onLongPressEntry }: CourseEntryProps) {
  const press = () => onPressEntry(entry);
  if (entry.state === 'missing') {
    return (
      <Tile shape="pill" variant="soft" onPress={press}>
        <View style={styles.chip}>
          <PosIcon name="plus" tone="muted" />
          <PosText tone="muted" numberOfLines={1}>
            {entry.name}
          </PosText>
        </View>
      </Tile>
    );
  }

  const isLit = activeId !== null && entry.markers.includes(activeId);
  const isSent = entry.markers.length === 1 && entry.sent;
  return (
    <Tile
      shape="pill"
      tone={isLit ? 'primary' : 'neutral'}
      selected={isLit}
      onPress={press}
      onLongPress={() => onLongPressEntry(entry)}
    >
      <View style={styles.chip}>
        <PosText weight="medium" numberOfLines={1}>
          {isSent ? entry.name : `${entry.name} · ${amountOf(entry)}`}
        </PosText>
        {isSent && <SentBadge />}
      </View>
    </Tile>
  );
}

const amountOf = ({ markers, count }: PresentCourseEntry) => (markers.length > 1 ? `${markers.length} segue` : count);

const styles = StyleSheet.create({
  chip: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs, paddingHorizontal: spacing.sm },
});

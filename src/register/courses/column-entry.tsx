import { StyleSheet, View } from 'react-native';
import { Tile } from '../../ui/kit/controls/tile';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, line, spacing } from '../../ui/kit/theme';
import type { CourseEntryProps } from './course-entry-props';
import { dishes } from './send-texts';
import { SentBadge } from './sent-badge';

interface ColumnEntryProps extends CourseEntryProps {
  /** The same for all, so that no course stands out. */
  nameSize: number;
}

/** A kind of course as a tile, with a number for each when the order has several. */
export function ColumnEntry(props: ColumnEntryProps) {
  const { entry, nameSize, activeId, onPressEntry, onPressMarker, onLongPressEntry } = props;
  const nameStyle = [styles.name, { fontSize: nameSize, lineHeight: line(nameSize) }];
  const press = () => onPressEntry(entry);
  if (entry.state === 'missing') {
    return (
      <Tile variant="soft" onPress={press} style={styles.missing}>
        <PosIcon name="plus" tone="muted" />
        <PosText tone="muted" numberOfLines={2} style={nameStyle}>
          {entry.name}
        </PosText>
      </Tile>
    );
  }

  const { name, markers, count, sent } = entry;
  const showActions = () => onLongPressEntry(entry);
  const isLit = markers.length === 1 && markers[0] === activeId;
  return (
    <Tile tone={isLit ? 'primary' : 'neutral'} selected={isLit} onPress={press} onLongPress={showActions}>
      <PosText weight="bold" numberOfLines={2} style={nameStyle}>
        {name}
      </PosText>
      {markers.length === 1 ? (
        <>
          <PosText variant="caption" tone="muted">
            {dishes(count)}
          </PosText>
          {sent && <SentBadge />}
        </>
      ) : (
        <View style={styles.numbers}>
          {markers.map((marker, index) => (
            <Tile
              key={marker}
              tone={marker === activeId ? 'primary' : 'neutral'}
              selected={marker === activeId}
              accessibilityLabel={`${name} ${index + 1}`}
              onPress={() => onPressMarker(marker)}
              onLongPress={showActions}
            >
              <PosText weight="medium">{index + 1}</PosText>
            </Tile>
          ))}
        </View>
      )}
    </Tile>
  );
}

const styles = StyleSheet.create({
  missing: { borderStyle: 'dashed', borderColor: colors.border },
  name: { textAlign: 'center' },
  numbers: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: spacing.xs, marginTop: spacing.xs },
});

import { memo, useState } from 'react';
import { PixelRatio, ScrollView, StyleSheet } from 'react-native';
import { TILE_SIDES_DP } from '../../menu/tiles/product-tile';
import { spacing } from '../../ui/kit/theme';
import { ColumnEntry } from './column-entry';
import type { CourseEntry } from './course-entries';
import type { CourseEntryProps } from './course-entry-props';
import { StripEntry } from './strip-entry';

export interface CoursesColumnProps extends Omit<CourseEntryProps, 'entry'> {
  variant: 'column' | 'strip';
  entries: readonly CourseEntry[];
}

/** The kinds of course that the order has or could have. */
export const CoursesColumn = memo(function CoursesColumn({ variant, entries, ...entryProps }: CoursesColumnProps) {
  const isColumn = variant === 'column';
  const [width, setWidth] = useState(Infinity);
  // On a device that enlarges its texts a line holds less of them.
  const nameWidth = (width - TILE_SIDES_DP) / PixelRatio.getFontScale();
  return (
    <ScrollView
      horizontal={!isColumn}
      showsHorizontalScrollIndicator={false}
      onLayout={isColumn ? ({ nativeEvent }) => setWidth(nativeEvent.layout.width) : undefined}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={[styles.entries, !isColumn && styles.strip]}
    >
      {entries.map((entry) =>
        isColumn ? (
          <ColumnEntry key={entry.key} {...entryProps} entry={entry} nameWidth={nameWidth} />
        ) : (
          <StripEntry key={entry.key} {...entryProps} entry={entry} />
        ),
      )}
    </ScrollView>
  );
});

const styles = StyleSheet.create({
  entries: { gap: spacing.sm },
  strip: { padding: spacing.sm },
});

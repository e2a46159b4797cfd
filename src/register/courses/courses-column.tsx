import { memo, useState } from 'react';
import { PixelRatio, ScrollView, StyleSheet, View } from 'react-native';
import { smallerNameSize } from '../../menu/tiles/name-size';
import { TILE_SIDES_DP } from '../../menu/tiles/product-tile';
import { CuedScroll } from '../../ui/kit/surfaces/cued-scroll';
import { scaledFontSize, useTextScale } from '../../ui/kit/text/text-scale';
import { fontSize, spacing } from '../../ui/kit/theme';
import { ColumnEntry } from './column-entry';
import type { CourseEntry } from './course-entries';
import type { CourseEntryProps } from './course-entry-props';
import { StripEntry } from './strip-entry';

export interface CoursesColumnProps extends Omit<CourseEntryProps, 'entry'> {
  variant: 'column' | 'strip';
  entries: readonly CourseEntry[];
}

/** The kinds of course that the order has or could have. */
export const CoursesColumn = memo(function CoursesColumn({ variant, ...courses }: CoursesColumnProps) {
  return variant === 'column' ? <Column {...courses} /> : <Strip {...courses} />;
});

type CoursesProps = Omit<CoursesColumnProps, 'variant'>;

function Column({ entries, ...entryProps }: CoursesProps) {
  const [width, setWidth] = useState(Infinity);
  const usualSize = scaledFontSize(fontSize.body, useTextScale());
  // On a device that enlarges its texts a line holds less of them.
  const nameWidth = (width - TILE_SIDES_DP) / PixelRatio.getFontScale();
  const sizes = entries.map(({ name }) => smallerNameSize(name, usualSize, nameWidth) ?? usualSize);
  return (
    <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)} style={styles.column}>
      <CuedScroll
        showsVerticalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.entries}
      >
        {entries.map((entry) => (
          <ColumnEntry key={entry.key} {...entryProps} entry={entry} nameSize={Math.min(...sizes)} />
        ))}
      </CuedScroll>
    </View>
  );
}

const Strip = ({ entries, ...entryProps }: CoursesProps) => (
  <ScrollView
    horizontal
    showsHorizontalScrollIndicator={false}
    keyboardShouldPersistTaps="handled"
    contentContainerStyle={[styles.entries, styles.strip]}
  >
    {entries.map((entry) => (
      <StripEntry key={entry.key} {...entryProps} entry={entry} />
    ))}
  </ScrollView>
);

const styles = StyleSheet.create({
  column: { flex: 1 },
  entries: { gap: spacing.sm },
  strip: { padding: spacing.sm },
});

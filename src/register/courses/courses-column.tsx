import { memo } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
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
  const Entry = isColumn ? ColumnEntry : StripEntry;
  return (
    <ScrollView
      horizontal={!isColumn}
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={[styles.entries, !isColumn && styles.strip]}
    >
      {entries.map((entry) => (
        <Entry key={entry.key} {...entryProps} entry={entry} />
      ))}
    </ScrollView>
  );
});

const styles = StyleSheet.create({
  entries: { gap: spacing.sm },
  strip: { padding: spacing.sm },
});

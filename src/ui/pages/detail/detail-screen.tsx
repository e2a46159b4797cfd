import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { KeyboardScroll } from '../../../platform/keyboard';
import { useIsLow, useIsWide } from '../../kit/screen-class';
import { CONTENT_COLUMN_DP, DETAIL_SIDE_DP } from '../../kit/sizes';
import { Screen } from '../../kit/surfaces/screen';
import { spacing } from '../../kit/theme';
import { PageFooter, type PageFooterProps } from '../page-footer';

export interface DetailScreenProps extends Pick<PageFooterProps, 'hint' | 'actions'> {
  /** Above the columns. */
  top?: ReactNode;
  /** A narrow column of its own where the window is wide enough. */
  side?: ReactNode;
  /** Elsewhere it stands below the page, and not above. */
  sideLast?: boolean;
  children?: ReactNode;
  /** One column of a readable width, without `top` and `side`. */
  centered?: boolean;
  /** Keeps the field that is being written in above the keyboard. */
  keyboardAware?: boolean;
}

/** A page about one thing: what it is above, what can be done with it at the bottom. */
export function DetailScreen({ hint, actions, ...body }: DetailScreenProps) {
  return (
    <Screen belowBar>
      <Body {...body} />
      <PageFooter
        hint={hint}
        actions={actions}
        columnDp={body.centered ? CONTENT_COLUMN_DP + 2 * spacing.md : undefined}
      />
    </Screen>
  );
}

function Body({
  top,
  side,
  sideLast = false,
  children,
  centered = false,
  keyboardAware = false,
}: Omit<DetailScreenProps, 'hint' | 'actions'>) {
  const isWide = useIsWide();
  const isLow = useIsLow();
  const padded = isWide ? styles.wide : styles.narrow;
  if (centered) {
    return (
      <ScrollView style={styles.fill} contentContainerStyle={padded}>
        <View style={[styles.column, styles.centered]}>{children}</View>
      </ScrollView>
    );
  }
  // On a phone on its side the page needs all the height there is, and scrolls as a whole.
  const hasColumns = isWide && !isLow;
  const keyboard = { clearance: spacing.md, keyboardShouldPersistTaps: 'handled' } as const;
  const inner = [styles.column, hasColumns && [padded, top ? styles.belowTop : undefined]];
  // Everything keeps its place in one tree, or a tablet that is turned would forget what is open and being written in it.
  return (
    <KeyboardScroll
      {...keyboard}
      follow={keyboardAware && !hasColumns}
      scrollEnabled={!hasColumns}
      style={styles.fill}
      contentContainerStyle={hasColumns ? styles.fill : [padded, styles.column]}
    >
      {top && <View style={hasColumns && styles.top}>{top}</View>}
      <View style={hasColumns ? styles.columns : [styles.column, isWide ? styles.row : sideLast && styles.upwards]}>
        {side && (
          <ScrollView
            scrollEnabled={hasColumns}
            style={isWide ? styles.side : styles.whole}
            contentContainerStyle={[inner, hasColumns && styles.besideMain]}
          >
            {side}
          </ScrollView>
        )}
        <KeyboardScroll
          {...keyboard}
          follow={keyboardAware && hasColumns}
          scrollEnabled={hasColumns}
          style={isWide ? styles.fill : styles.whole}
          contentContainerStyle={inner}
        >
          {children}
        </KeyboardScroll>
      </View>
    </KeyboardScroll>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  wide: { padding: spacing.lg },
  narrow: { padding: spacing.md },
  column: { gap: spacing.md },
  centered: { width: '100%', maxWidth: CONTENT_COLUMN_DP, alignSelf: 'center' },
  top: { alignItems: 'flex-start', paddingHorizontal: spacing.lg, paddingTop: spacing.lg },
  belowTop: { paddingTop: spacing.lg - spacing.sm },
  columns: { flex: 1, flexDirection: 'row' },
  row: { flexDirection: 'row' },
  upwards: { flexDirection: 'column-reverse' },
  whole: { flexGrow: 0, flexShrink: 0 },
  side: { flexGrow: 0, flexShrink: 0, width: DETAIL_SIDE_DP },
  besideMain: { paddingRight: 0 },
});

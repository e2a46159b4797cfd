import { StyleSheet, View } from 'react-native';
import { GAPS, type StackProps } from './stack';

type RowProps = StackProps & {
  /** Of different heights, they stand on one middle line. */
  center?: boolean;
  wrap?: boolean;
};

/** Things beside each other. */
export const Row = ({ gap = 'sm', center, wrap, style, ...view }: RowProps) => (
  <View {...view} style={[styles.row, GAPS[gap], center && styles.center, wrap && styles.wrap, style]} />
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  center: { alignItems: 'center' },
  wrap: { flexWrap: 'wrap' },
});

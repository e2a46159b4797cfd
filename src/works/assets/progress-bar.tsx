import { StyleSheet, View } from 'react-native';
import { PROGRESS_BAR_DP } from '../../ui/kit/sizes';
import { colors, radius } from '../../ui/kit/theme';

/** As whole percents; nothing of nothing is empty. */
const percentOf = (done: number, total: number): number =>
  total > 0 ? Math.min(100, Math.round((100 * done) / total)) : 0;

export const ProgressBar = ({ done, total }: { done: number; total: number }) => (
  <View style={styles.bar}>
    <View style={[styles.fill, { width: `${percentOf(done, total)}%` }]} />
  </View>
);

const styles = StyleSheet.create({
  bar: { height: PROGRESS_BAR_DP, overflow: 'hidden', borderRadius: radius.full, backgroundColor: colors.hairline },
  fill: { height: '100%', borderRadius: radius.full, backgroundColor: colors.primary },
});

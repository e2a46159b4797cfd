import { StyleSheet, View } from 'react-native';
import { Stack } from '../../../ui/kit/layout/stack';
import { PROGRESS_BAR_DP } from '../../../ui/kit/sizes';
import { PosText } from '../../../ui/kit/text/pos-text';
import { colors, radius } from '../../../ui/kit/theme';
import { DOWNLOADING } from './status-notice';

/** `progress` goes from 0 to 1. */
export function DownloadProgress({ progress }: { progress: number }) {
  const percent = `${Math.round(progress * 100)}%` as const;
  return (
    <Stack>
      <View style={styles.row}>
        <PosText variant="caption" weight="medium">
          {DOWNLOADING}
        </PosText>
        <PosText variant="caption" tone="muted">
          {percent}
        </PosText>
      </View>
      <View style={styles.track}>
        <View style={[styles.done, { width: percent }]} />
      </View>
    </Stack>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'space-between' },
  track: { height: PROGRESS_BAR_DP, borderRadius: radius.full, overflow: 'hidden', backgroundColor: colors.border },
  done: { height: '100%', borderRadius: radius.full, backgroundColor: colors.primary },
});

import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Panel } from '../../../ui/kit/surfaces/panel';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { ProgressBar } from '../progress-bar';

interface ProgressCardProps {
  done: number;
  expected: number;
  footnote?: string;
  /** Absent while there is nothing to finish. */
  onFinish?: () => void;
}

export const ProgressCard = ({ done, expected, footnote, onFinish }: ProgressCardProps) => (
  <Panel style={styles.card}>
    <View style={styles.row}>
      <PosText weight="medium">Beni</PosText>
      <PosText>
        {done} di {expected}
      </PosText>
    </View>
    <ProgressBar done={done} total={expected} />
    {footnote && (
      <PosText variant="caption" tone="muted">
        {footnote}
      </PosText>
    )}
    {onFinish && <PosButton label="Fine" onPress={onFinish} />}
  </Panel>
);

const styles = StyleSheet.create({
  card: { gap: spacing.sm },
  row: { flexDirection: 'row', justifyContent: 'space-between' },
});

import { StyleSheet, View } from 'react-native';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, spacing } from '../../ui/kit/theme';
import { Notice } from './notice';

export interface LotteryCodeFieldProps {
  code: string;
  onCode(code: string): void;
  /** Why the code can't be taken. */
  reason: string | null;
  notice: string | null;
}

/** The code under which the guest plays in the receipts' lottery. */
export function LotteryCodeField({ code, onCode, reason, notice }: LotteryCodeFieldProps) {
  return (
    <View style={styles.field}>
      <PosText variant="caption">Codice lotteria (facoltativo)</PosText>
      <PosTextInput
        accessibilityLabel="Codice lotteria"
        placeholder="Scrivi o leggi il codice del cliente"
        autoCapitalize="characters"
        autoCorrect={false}
        value={code}
        onChangeText={onCode}
        style={reason !== null && styles.wrong}
      />
      {reason === null ? <Notice text={notice} /> : <PosText tone="danger">{reason}</PosText>}
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: spacing.xs },
  wrong: { borderColor: colors.danger },
});

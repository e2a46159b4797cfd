import { StyleSheet, View } from 'react-native';
import { plainNumber, whichNumberText } from '../../../domain/works/typed-number';
import type { TwoReadings } from '../../../domain/works/typed-number';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';

interface WhichNumberProps {
  typed: string;
  readings: TwoReadings;
  /** With the same number, written so that nobody can mistake it. */
  onChoose: (text: string) => void;
}

/** Asks which number was meant by a text that stands for two. */
export const WhichNumber = ({ typed, readings, onChoose }: WhichNumberProps) => (
  <View style={styles.question}>
    <PosText tone="warning">{whichNumberText(typed, readings)}</PosText>
    <View style={styles.readings}>
      {readings.map(plainNumber).map((text) => (
        <PosButton key={text} label={text} variant="outlined" onPress={() => onChoose(text)} style={styles.reading} />
      ))}
    </View>
  </View>
);

const styles = StyleSheet.create({
  question: { gap: spacing.sm },
  readings: { flexDirection: 'row', gap: spacing.sm },
  reading: { flex: 1 },
});

import { StyleSheet } from 'react-native';
import { plainNumber, whichNumberText, type TwoReadings } from '../../../domain/works/typed-number';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosText } from '../../../ui/kit/text/pos-text';

interface WhichNumberProps {
  typed: string;
  readings: TwoReadings;
  /** With the same number, written so that nobody can mistake it. */
  onChoose: (text: string) => void;
}

/** Asks which number was meant by a text that stands for two. */
export const WhichNumber = ({ typed, readings, onChoose }: WhichNumberProps) => (
  <Stack>
    <PosText tone="warning">{whichNumberText(typed, readings)}</PosText>
    <Row>
      {readings.map(plainNumber).map((text) => (
        <PosButton key={text} label={text} variant="outlined" onPress={() => onChoose(text)} style={styles.reading} />
      ))}
    </Row>
  </Stack>
);

const styles = StyleSheet.create({ reading: { flex: 1 } });

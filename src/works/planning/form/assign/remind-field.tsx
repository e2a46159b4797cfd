import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { CheckRow } from '../../../../ui/kit/controls/check-row';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { Row } from '../../../../ui/kit/layout/row';
import { Stack } from '../../../../ui/kit/layout/stack';
import { PosText } from '../../../../ui/kit/text/pos-text';
import {
  DEFAULT_REMIND_DAYS,
  parseRemindDays,
  REMIND_DAYS_PROBLEM,
  remindDaysInvalid,
  remindSentence,
} from './remind-days';

interface RemindFieldProps {
  /** Days, as they are typed; empty for no reminder. */
  value: string;
  onChange: (text: string) => void;
}

export function RemindField({ value, onChange }: RemindFieldProps) {
  const [on, setOn] = useState(value !== '');
  const invalid = remindDaysInvalid(value);
  return (
    <Stack gap="xs">
      <CheckRow
        label="Avvisa prima"
        on={on}
        onPress={() => {
          setOn(!on);
          onChange(on ? '' : DEFAULT_REMIND_DAYS);
        }}
      />
      {on && (
        <Row center>
          <PosTextInput
            accessibilityLabel="Giorni di preavviso"
            keyboardType="number-pad"
            value={value}
            onChangeText={onChange}
            style={styles.input}
          />
          <PosText>giorni prima</PosText>
        </Row>
      )}
      <PosText variant="caption" tone={invalid ? 'danger' : 'muted'}>
        {invalid ? REMIND_DAYS_PROBLEM : explanation(value)}
      </PosText>
    </Stack>
  );
}

function explanation(value: string): string {
  const days = parseRemindDays(value);
  return days === null
    ? "Spuntalo per ciò che va ricordato in anticipo: una revisione, un'assicurazione, il bollo."
    : `${remindSentence(days)} Utile per revisione, assicurazione e bollo.`;
}

const styles = StyleSheet.create({
  input: { width: 96 },
});

import { StyleSheet } from 'react-native';
import {
  type ChecklistAnswerField,
  type DraftValue,
  toggleOption,
} from '../../../domain/works/checklists/answers/checklist-draft';
import { numberDraftState, outOfRangeText } from '../../../domain/works/checklists/answers/number-answer';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import { Row } from '../../../ui/kit/layout/row';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosText } from '../../../ui/kit/text/pos-text';
import { WhichNumber } from './which-number';

interface FieldInputProps {
  field: ChecklistAnswerField;
  value: DraftValue;
  /** `isWhole` says that one tap has given the whole answer. */
  onChange: (value: DraftValue, isWhole: boolean) => void;
}

const YES_NO_CHOICES = [
  { value: 'yes', label: 'Sì' },
  { value: 'no', label: 'No' },
  { value: 'na', label: 'Non serve' },
] as const;

/** Takes the answer to one question. */
export function FieldInput({ field, value, onChange }: FieldInputProps) {
  const text = typeof value === 'string' ? value : '';
  switch (field.kind) {
    case 'YES_NO':
      return (
        <Row>
          {YES_NO_CHOICES.map((choice) => (
            <Choice
              key={choice.value}
              label={choice.label}
              isChosen={choice.value === text}
              onPress={() => onChange(choice.value, true)}
            />
          ))}
        </Row>
      );
    case 'CHOICE':
      return (
        <Stack>
          {field.options.map((option) => (
            <Choice key={option} label={option} isChosen={option === text} onPress={() => onChange(option, true)} />
          ))}
        </Stack>
      );
    case 'MULTI_CHOICE':
      return (
        <MultiChoice options={field.options} chosen={typeof value === 'string' ? [] : value} onChange={onChange} />
      );
    case 'NUMBER':
      return <NumberInput field={field} text={text} onChange={onChange} />;
    default:
      return (
        <PosTextInput
          multiline
          accessibilityLabel={field.label}
          value={text}
          onChangeText={(typed) => onChange(typed, false)}
        />
      );
  }
}

function Choice({ label, isChosen, onPress }: { label: string; isChosen: boolean; onPress: () => void }) {
  const look = isChosen ? ({ variant: 'filled' } as const) : ({ variant: 'outlined', color: 'neutral' } as const);
  return <PosButton label={label} onPress={onPress} {...look} style={styles.choice} />;
}

interface MultiChoiceProps {
  options: readonly string[];
  chosen: readonly string[];
  onChange: FieldInputProps['onChange'];
}

const MultiChoice = ({ options, chosen, onChange }: MultiChoiceProps) => (
  <Stack>
    {options.map((option) => {
      const look = chosen.includes(option)
        ? ({ leadingIcon: 'square-check', variant: 'soft' } as const)
        : ({ leadingIcon: 'square', variant: 'outlined', color: 'neutral' } as const);
      return (
        <PosButton
          key={option}
          label={option}
          onPress={() => onChange(toggleOption(options, chosen, option), false)}
          {...look}
          style={styles.choice}
        />
      );
    })}
  </Stack>
);

type NumberInputProps = Pick<FieldInputProps, 'field' | 'onChange'> & { text: string };

function NumberInput({ field, text, onChange }: NumberInputProps) {
  const { min, max, unit, label } = field;
  const state = numberDraftState(field, text);
  return (
    <Stack>
      <Row center>
        <PosTextInput
          keyboardType="decimal-pad"
          accessibilityLabel={label}
          value={text}
          onChangeText={(typed) => onChange(typed, false)}
          style={styles.typed}
        />
        {unit ? <PosText tone="muted">{unit}</PosText> : null}
      </Row>
      {state.kind === 'two' && (
        <WhichNumber typed={text} readings={state.readings} onChoose={(chosen) => onChange(chosen, false)} />
      )}
      {state.kind === 'out_of_range' && <PosText tone="warning">{outOfRangeText(min, max, unit)}</PosText>}
    </Stack>
  );
}

const styles = StyleSheet.create({
  choice: { flexGrow: 1, flexBasis: 'auto' },
  typed: { flex: 1, minWidth: 0 },
});

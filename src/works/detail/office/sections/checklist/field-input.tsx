import { StyleSheet, View } from 'react-native';
import {
  toggleOption,
  type ChecklistAnswerField,
  type DraftValue,
} from '../../../../../domain/works/checklists/answers/checklist-draft';
import { numberDraftState, outOfRangeText } from '../../../../../domain/works/checklists/answers/number-answer';
import { KIND_LABEL } from '../../../../../domain/works/checklists/field-kinds';
import { CheckRow } from '../../../../../ui/kit/controls/check-row';
import { PosTextInput } from '../../../../../ui/kit/controls/pos-text-input';
import { Row } from '../../../../../ui/kit/layout/row';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../../ui/kit/theme';
import { SegmentedTabs } from '../../../../../ui/pages/segmented-tabs';
import { WhichNumber } from '../../../../compile/questions/which-number';
import { TextAction } from '../../../../planning/form/text-action';
import { RadioRow } from '../plan/radio-row';
import { answerText, mediaText, YES_NO } from './field-texts';

interface AnswerProps {
  field: ChecklistAnswerField;
  value: DraftValue;
  onChange: (value: DraftValue) => void;
}

interface FieldInputProps extends AnswerProps {
  editable: boolean;
  /** It is required, and was still without an answer when the task was to be closed. */
  missing: boolean;
  /** It was no number when it was to be saved. */
  invalid: boolean;
}

/** One question with its answer. */
export function FieldInput({ editable, missing, invalid, ...answer }: FieldInputProps) {
  const { field, value, onChange } = answer;
  // The cloud may know kinds that this till doesn't.
  if (!Object.hasOwn(KIND_LABEL, field.kind)) return null;
  const isOneTap = field.kind === 'YES_NO' || field.kind === 'CHOICE';
  return (
    <View style={styles.field}>
      <PosText weight="medium">
        {field.label}
        {field.required && <PosText tone="danger"> *</PosText>}
      </PosText>
      {editable || field.kind === 'PHOTO' || field.kind === 'SIGNATURE' ? (
        <AnswerInput {...answer} />
      ) : (
        <ReadValue text={answerText(field, value)} />
      )}
      {field.kind === 'NUMBER' && typeof value === 'string' && (
        <NumberCaption field={field} text={value} invalid={invalid} onChange={onChange} />
      )}
      {missing && (
        <PosText variant="caption" tone="danger">
          Obbligatorio
        </PosText>
      )}
      {editable && isOneTap && value !== '' && <TextAction label="Cancella risposta" onPress={() => onChange('')} />}
    </View>
  );
}

const ReadValue = ({ text }: { text: string }) => (
  <PosText tone={text ? 'default' : 'muted'}>{text || 'Nessuna risposta'}</PosText>
);

function AnswerInput({ field, value, onChange }: AnswerProps) {
  const { kind, label, options, unit } = field;
  const text = typeof value === 'string' ? value : '';
  switch (kind) {
    case 'YES_NO':
      return <SegmentedTabs fill tabs={YES_NO} value={text} onChange={onChange} />;
    case 'CHOICE':
      return options.map((option) => (
        <RadioRow key={option} label={option} on={option === text} onPress={() => onChange(option)} />
      ));
    case 'MULTI_CHOICE': {
      const ticked = typeof value === 'string' ? [] : value;
      return options.map((option) => (
        <CheckRow
          key={option}
          label={option}
          on={ticked.includes(option)}
          onPress={() => onChange(toggleOption(options, ticked, option))}
        />
      ));
    }
    case 'TEXT':
      return <PosTextInput multiline accessibilityLabel={label} value={text} onChangeText={onChange} />;
    case 'NUMBER':
      return (
        <Row center>
          <PosTextInput
            keyboardType="decimal-pad"
            accessibilityLabel={label}
            value={text}
            onChangeText={onChange}
            style={styles.typed}
          />
          {unit && <PosText tone="muted">{unit}</PosText>}
        </Row>
      );
    case 'PHOTO':
    case 'SIGNATURE':
      return (
        <>
          <PosText>{mediaText(kind, value)}</PosText>
          <PosText variant="caption" tone="muted">
            Si compila dal web.
          </PosText>
        </>
      );
  }
}

interface NumberCaptionProps {
  field: ChecklistAnswerField;
  text: string;
  invalid: boolean;
  onChange: (text: string) => void;
}

function NumberCaption({ field, text, invalid, onChange }: NumberCaptionProps) {
  const state = numberDraftState(field, text);
  if (state.kind === 'two') return <WhichNumber typed={text} readings={state.readings} onChoose={onChange} />;
  const { kind } = state;
  if (invalid || kind === 'invalid') {
    return (
      <PosText variant="caption" tone="danger">
        Non è un numero: usa le cifre e, se serve, la virgola.
      </PosText>
    );
  }
  if (kind !== 'out_of_range') return null;
  return (
    <PosText variant="caption" tone="warning">
      {outOfRangeText(field.min, field.max, field.unit)}
    </PosText>
  );
}

const styles = StyleSheet.create({
  field: { gap: spacing.xs, paddingBottom: spacing.sm },
  typed: { flex: 1, minWidth: 0 },
});

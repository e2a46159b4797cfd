import { StyleSheet, View } from 'react-native';
import { isChoiceKind, KIND_LABEL, lockedHere } from '../../../../domain/works/checklists/field-kinds';
import { CheckRow } from '../../../../ui/kit/controls/check-row';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../../../ui/kit/controls/pos-icon-button';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { Row } from '../../../../ui/kit/layout/row';
import { Panel } from '../../../../ui/kit/surfaces/panel';
import { PosIcon } from '../../../../ui/kit/text/pos-icon';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { colors, spacing } from '../../../../ui/kit/theme';
import { Field } from '../../form/field';
import { fieldRemovalAction, type ChecklistEditorField, type FieldChanges } from '../model/editor-state';
import type { ChecklistEditorProblem } from '../model/validate-editor';
import { PROBLEM_TEXT } from './editor-texts';
import { KIND_ICON } from './field-icons';
import { OptionsEditor } from './options-editor';
import { RangeFields } from './range-fields';

interface FieldRowProps {
  field: ChecklistEditorField;
  first: boolean;
  last: boolean;
  problem?: ChecklistEditorProblem['kind'];
  onChange: (changes: FieldChanges) => void;
  onMove: (offset: -1 | 1) => void;
  onRemove: () => void;
}

export function FieldRow({ field, first, last, problem, onChange, onMove, onRemove }: FieldRowProps) {
  const locked = lockedHere(field.kind);
  return (
    <Panel style={[styles.row, field.id === null && styles.new]}>
      <Row center>
        <PosIcon name={KIND_ICON[field.kind]} tone="muted" />
        <PosText tone="muted" style={styles.grow}>
          {KIND_LABEL[field.kind]}
        </PosText>
        {!first && <PosIconButton icon="chevron-up" label="Sposta su" onPress={() => onMove(-1)} />}
        {!last && <PosIconButton icon="chevron-down" label="Sposta giù" onPress={() => onMove(1)} />}
      </Row>
      {locked ? <LockedQuestion field={field} /> : <Question field={field} onChange={onChange} />}
      {problem && (
        <PosText variant="caption" tone="danger">
          {PROBLEM_TEXT[problem]}
        </PosText>
      )}
      <Row center>
        <AnswersNote field={field} />
        {!locked && <RemoveButton field={field} onRemove={onRemove} />}
      </Row>
    </Panel>
  );
}

function LockedQuestion({ field }: { field: ChecklistEditorField }) {
  return (
    <View>
      <PosText weight="medium">
        {field.label}
        {field.required && <PosText tone="danger"> *</PosText>}
      </PosText>
      <PosText variant="caption" tone="muted">
        Si modifica dal web: qui resta com’è.
      </PosText>
    </View>
  );
}

function Question({ field, onChange }: Pick<FieldRowProps, 'field' | 'onChange'>) {
  const { kind, label, required } = field;
  return (
    <>
      <Field label="Domanda">
        <PosTextInput accessibilityLabel="Domanda" value={label} onChangeText={(text) => onChange({ label: text })} />
      </Field>
      <CheckRow label="Obbligatorio" on={required} onPress={() => onChange({ required: !required })} />
      {kind === 'NUMBER' && <RangeFields field={field} onChange={onChange} />}
      {isChoiceKind(kind) && <OptionsEditor field={field} onChange={onChange} />}
    </>
  );
}

function AnswersNote({ field: { id, hasAnswers } }: { field: ChecklistEditorField }) {
  if (id === null) {
    return (
      <PosText variant="caption" tone="success" style={styles.grow}>
        Nuovo
      </PosText>
    );
  }
  return (
    <PosText variant="caption" tone="muted" style={styles.grow}>
      {hasAnswers ? 'Ha risposte' : 'Ancora nessuna risposta'}
    </PosText>
  );
}

const REMOVAL = {
  archive: { label: 'Archivia campo', color: 'neutral' },
  delete: { label: 'Elimina campo', color: 'error' },
} as const;

function RemoveButton({ field, onRemove }: Pick<FieldRowProps, 'field' | 'onRemove'>) {
  return <PosButton variant="outlined" {...REMOVAL[fieldRemovalAction(field)]} onPress={onRemove} />;
}

const styles = StyleSheet.create({
  row: { gap: spacing.sm },
  new: { borderColor: colors.ink },
  grow: { flex: 1 },
});

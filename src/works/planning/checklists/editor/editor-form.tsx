import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ChecklistTemplate } from '../../../../api/operations/works/checklists';
import { PosTextInput } from '../../../../ui/kit/controls/pos-text-input';
import { FormPart, FormScroll } from '../../../../ui/kit/forms/form-scroll';
import { Panel } from '../../../../ui/kit/surfaces/panel';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';
import { useTill } from '../../../../ui/navigation/till';
import { useChecklistTemplateMutations } from '../../../data/online/use-mutations';
import { Field } from '../../form/field';
import { UnsavedGuard } from '../../form/page/unsaved-guard';
import { useLeaveWhenDone } from '../../form/page/use-leave-when-done';
import { problemOf } from '../../form/problem-of';
import { useWriter } from '../../form/use-writer';
import {
  addEditorField,
  editorDirty,
  editorStateFromTemplate,
  EMPTY_EDITOR,
  moveEditorField,
  patchEditorField,
  removeEditorField,
  withTypedOptions,
  type ChecklistEditorState,
} from '../model/editor-state';
import { buildReplaceInput, NEW_TEMPLATE } from '../model/replace-input';
import { validateEditor, type ChecklistEditorProblem } from '../model/validate-editor';
import { usePosNavigation } from '../../../../ui/navigation/use-pos-navigation';
import { PageFooter } from '../../../../ui/pages/page-footer';
import { AddFieldPanel } from './add-field-panel';
import { FieldRow } from './field-row';
import { firstProblem, PROBLEM_TEXT, removedText } from './editor-texts';
import { PutAwayPanel } from './put-away-panel';

interface EditorFormProps {
  /** As it was read; null for a new one. */
  template: ChecklistTemplate | null;
}

export function EditorForm({ template }: EditorFormProps) {
  const navigation = usePosNavigation();
  const templates = useChecklistTemplateMutations(useTill().locationId);
  const writer = useWriter();
  const [done, leave] = useLeaveWhenDone();
  const [start] = useState(() => (template ? editorStateFromTemplate(template) : EMPTY_EDITOR));
  const [state, setState] = useState(start);
  const [added, setAdded] = useState(0);
  const [problems, setProblems] = useState<readonly ChecklistEditorProblem[]>([]);
  const [asking, setAsking] = useState(false);
  const dirty = editorDirty(start, state);
  const problem = useMemo(() => firstProblem(problems), [problems]);

  function edit(change: (before: ChecklistEditorState) => ChecklistEditorState): void {
    // The page goes once the answer is there, and would take along whatever came after the save.
    if (writer.busy || done) return;
    setState(change);
    setProblems([]);
  }

  async function save(): Promise<void> {
    const typed = withTypedOptions(state);
    setState(typed);
    const found = validateEditor(typed);
    setProblems(found);
    if (found.length > 0) return;
    const { ok } = await writer.run(async () => {
      // One that somebody has deleted is sent all the same: the cloud refuses it, and what was written isn't lost unsaid.
      const base = template ? ((await templates.fetchTemplate(template.id)) ?? template) : NEW_TEMPLATE;
      await templates.save(buildReplaceInput(typed, base, start));
    });
    if (ok) leave();
  }

  return (
    <View style={styles.page}>
      <FormScroll
        problem={problem}
        follow
        clearance={spacing.lg}
        keyboardShouldPersistTaps="handled"
        style={styles.scroll}
        contentContainerStyle={styles.column}
      >
        {template?.archivedAt && (
          <PosText tone="warning">
            Questo modello è archiviato: le mansioni che lo usano già lo tengono, nessuna nuova mansione può sceglierlo.
          </PosText>
        )}
        <PosText tone="muted">
          Le modifiche valgono dalle prossime compilazioni. Le risposte già date restano come sono, con le domande di
          allora.
        </PosText>
        <FormPart name="name">
          <Panel>
            <Field label="Nome del modello">
              <PosTextInput
                accessibilityLabel="Nome del modello"
                placeholder="Es. Chiusura cucina"
                value={state.name}
                onChangeText={(name) => edit((before) => ({ ...before, name }))}
              />
              {problems.some(({ kind }) => kind === 'name_missing') && (
                <PosText tone="danger">{PROBLEM_TEXT.name_missing}</PosText>
              )}
            </Field>
          </Panel>
        </FormPart>
        <PosText accessibilityRole="header" weight="bold">
          Campi
        </PosText>
        {state.fields.length === 0 && <PosText tone="muted">Ancora nessun campo. Aggiungi il primo qui sotto.</PosText>}
        {state.fields.map((field, place) => (
          <FormPart key={field.key} name={field.key}>
            <FieldRow
              field={field}
              first={place === 0}
              last={place === state.fields.length - 1}
              problem={problems.find((problem) => 'fieldKey' in problem && problem.fieldKey === field.key)?.kind}
              onChange={(changes) => edit((before) => patchEditorField(before, field.key, changes))}
              onMove={(offset) => edit((before) => moveEditorField(before, field.key, offset))}
              onRemove={() => edit((before) => removeEditorField(before, field.key))}
            />
          </FormPart>
        ))}
        {state.removedIds.length > 0 && <PosText tone="muted">{removedText(state.removedIds.length)}</PosText>}
        <AddFieldPanel
          onAdd={(kind) => {
            setAdded(added + 1);
            edit((before) => addEditorField(before, kind, `-${added + 1}`));
          }}
        />
        {template && (
          <PutAwayPanel template={template} templates={templates} writer={writer} onAsking={setAsking} onDone={leave} />
        )}
      </FormScroll>
      <PageFooter
        problem={problemOf(problem?.text, asking ? null : writer.error, template ? null : 'tra i modelli')}
        actions={[
          { label: 'Annulla', onPress: () => navigation.goBack() },
          {
            isMain: true,
            label: 'Salva',
            disabledReason: writer.busy ? 'Sto salvando…' : dirty ? null : 'Non hai cambiato niente.',
            onPress: () => void save(),
          },
        ]}
        columnDp={COLUMN_DP}
      />
      <UnsavedGuard
        unsaved={dirty && !done}
        text="Le modifiche al modello non sono ancora salvate. Uscendo le perdi."
      />
    </View>
  );
}

const COLUMN_DP = 720;

const styles = StyleSheet.create({
  page: { flex: 1 },
  scroll: { flex: 1 },
  column: { width: '100%', maxWidth: COLUMN_DP, alignSelf: 'center', gap: spacing.md, padding: spacing.md },
});

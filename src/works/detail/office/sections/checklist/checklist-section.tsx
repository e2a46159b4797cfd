import { useEffect, useImperativeHandle, useMemo, type Ref } from 'react';
import type { GivenAnswer } from '../../../../../api/operations/works/work-changes';
import type { ChecklistAccess } from '../../../../../domain/works/checklists/answers/checklist-access';
import { draftValue, type ChecklistAnswerField } from '../../../../../domain/works/checklists/answers/checklist-draft';
import type { ChecklistSave } from '../../../../../domain/works/checklists/answers/checklist-save';
import { PosButton } from '../../../../../ui/kit/controls/pos-button';
import { FormPart, ProblemProvider } from '../../../../../ui/kit/forms/form-scroll';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { useTellDirty } from '../../../../compile/step-props';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';
import { FieldInput } from './field-input';
import { savedProblem } from './saved-problem';
import { useChecklistDraft } from './use-checklist-draft';

export interface ChecklistHandle {
  /** The changed answers, or what keeps them from being saved, which the card then shows too. */
  prepare: (complete: boolean) => ChecklistSave;
}

interface ChecklistSectionProps {
  handle: Ref<ChecklistHandle>;
  fields: readonly ChecklistAnswerField[];
  access: ChecklistAccess;
  busy: boolean;
  /** Answers once the work was read again. */
  onSave: (answers: readonly GivenAnswer[]) => Promise<boolean>;
  onDirty: (unsaved: boolean) => void;
  /** What keeps the answers from being saved: the page says it beside its buttons. */
  onProblem: (text: string | null) => void;
  onLayout: OnSectionLayout;
}

/** The questions of a task with their answers. */
export function ChecklistSection({
  handle,
  fields,
  access,
  busy,
  onSave,
  onDirty,
  onProblem,
  onLayout,
}: ChecklistSectionProps) {
  const { shown, dirty, problem, change, prepare, save } = useChecklistDraft(fields, access.editable, onSave);
  useImperativeHandle(handle, () => ({ prepare }));
  useTellDirty(dirty, onDirty);

  const wrong = useMemo(() => problem && savedProblem(problem), [problem]);
  useEffect(() => {
    onProblem(wrong?.text ?? null);
    return () => onProblem(null);
  }, [wrong, onProblem]);
  const missing = problem?.problem === 'missing' ? problem.missing : [];
  const invalid = problem?.problem === 'invalid_number' ? problem.fieldIds : [];
  const saveOff = busy ? 'Sto salvando…' : dirty ? null : 'Non hai cambiato nessuna risposta.';
  return (
    <SectionCard title="Checklist" onLayout={onLayout}>
      {access.closedNotice && (
        <PosText tone="muted">La mansione è fatta: ora solo l&apos;ufficio può cambiarne le risposte.</PosText>
      )}
      <ProblemProvider value={wrong}>
        {fields.map((field) => (
          <FormPart key={field.fieldId} name={field.fieldId}>
            <FieldInput
              field={field}
              value={draftValue(shown, field)}
              editable={access.editable}
              missing={missing.some(({ fieldId }) => fieldId === field.fieldId)}
              invalid={invalid.includes(field.fieldId)}
              onChange={(value) => change(field.fieldId, value)}
            />
          </FormPart>
        ))}
      </ProblemProvider>
      {access.editable && (
        <PosButton label="Salva" variant="outlined" disabledReason={saveOff} onPress={() => void save()} />
      )}
    </SectionCard>
  );
}

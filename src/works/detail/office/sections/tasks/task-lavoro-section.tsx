import type { RemoteWork } from '../../../../../api/operations/works/works';
import { workTitle } from '../../../../../domain/works/labels/work-labels';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { ChecklistTemplateField } from '../../../../planning/form/checklist-template-field';
import { EditFooter } from '../../section-kit/edit-footer';
import { Labeled } from '../../section-kit/labeled';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';
import type { SectionEdit } from '../../section-kit/section-edit';
import { INSTRUCTIONS, LabeledText, LongTextField, TITLE, TitleField } from '../plan/lavoro-section';
import { useSectionEditor } from '../plan/use-section-editor';
import { taskLavoroDirty, taskLavoroPatch, type TaskLavoroDraft } from '../plan/work-patches';

interface TaskLavoroEditorProps {
  work: RemoteWork;
  edit: SectionEdit;
}

export const TaskLavoroSection = ({ onLayout, ...editor }: TaskLavoroEditorProps & { onLayout: OnSectionLayout }) => (
  <SectionCard
    title="Lavoro"
    onLayout={onLayout}
    onEdit={editor.edit.onStart}
    editor={editor.edit.editing && <TaskLavoroEditor {...editor} />}
  >
    <Labeled label={TITLE}>
      <PosText weight="bold">{workTitle(editor.work)}</PosText>
    </Labeled>
    <LabeledText label={INSTRUCTIONS} text={editor.work.instructions} />
  </SectionCard>
);

const draftOf = ({ title, instructions, checklistTemplateId }: RemoteWork): TaskLavoroDraft => ({
  title: title ?? '',
  instructions: instructions ?? '',
  checklistTemplateId,
});

function TaskLavoroEditor({ work, edit }: TaskLavoroEditorProps) {
  const { from, draft, change, footer } = useSectionEditor({
    edit,
    open: () => ({ from: draftOf(work), draft: draftOf(work) }),
    isDirty: taskLavoroDirty,
    patchOf: taskLavoroPatch,
  });
  const hasAnswers = work.checklist?.fields.some(({ answer }) => answer !== null) ?? false;
  return (
    <>
      <TitleField value={draft.title} placeholder="Es. Pulizia cella frigo" onChange={(title) => change({ title })} />
      <LongTextField
        label={INSTRUCTIONS}
        value={draft.instructions}
        onChange={(instructions) => change({ instructions })}
      />
      <ChecklistTemplateField
        value={draft.checklistTemplateId}
        onChange={(checklistTemplateId) => change({ checklistTemplateId })}
      />
      {hasAnswers && draft.checklistTemplateId !== from.checklistTemplateId && (
        <PosText variant="caption" tone="warning">
          La checklist ha già delle risposte: cambiando modello non si vedranno più qui.
        </PosText>
      )}
      <EditFooter {...footer} />
    </>
  );
}

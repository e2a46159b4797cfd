import type { RemoteWork } from '../../../../../api/operations/works/works';
import { houseNow } from '../../../../../store/server-clock';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { remindSentence } from '../../../../planning/form/assign/remind-days';
import { RemindField } from '../../../../planning/form/assign/remind-field';
import { EditFooter } from '../../section-kit/edit-footer';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';
import type { SectionEdit } from '../../section-kit/section-edit';
import { WhenLines, WindowFields } from '../plan/quando-section';
import { useSectionEditor } from '../plan/use-section-editor';
import { openTaskQuando, taskQuandoDirty, taskQuandoPatch } from '../plan/work-patches';

interface TaskQuandoEditorProps {
  work: Pick<RemoteWork, 'plannedStartAt' | 'plannedEndAt' | 'remindDaysBefore'>;
  timeZone: string;
  edit: SectionEdit;
}

export const TaskQuandoSection = ({ onLayout, ...editor }: TaskQuandoEditorProps & { onLayout: OnSectionLayout }) => (
  <SectionCard
    title="Quando"
    onLayout={onLayout}
    onEdit={editor.edit.onStart}
    editor={editor.edit.editing && <TaskQuandoEditor {...editor} />}
  >
    <WhenLines {...editor} />
    {editor.work.remindDaysBefore !== null && (
      <PosText tone="muted">{remindSentence(editor.work.remindDaysBefore)}</PosText>
    )}
  </SectionCard>
);

function TaskQuandoEditor({ work, timeZone, edit }: TaskQuandoEditorProps) {
  const { from, draft, change, footer } = useSectionEditor({
    edit,
    open: () => openTaskQuando(work, houseNow(), timeZone),
    isDirty: taskQuandoDirty,
    patchOf: (before, after) => taskQuandoPatch(before, after, timeZone),
  });
  return (
    <>
      <WindowFields window={draft} onChange={change} />
      {from.start === null && (
        <PosText variant="caption" tone="muted">
          La mansione non ha una data: salvando si pianifica con questo orario.
        </PosText>
      )}
      <RemindField value={draft.remind} onChange={(remind) => change({ remind })} />
      <EditFooter {...footer} />
    </>
  );
}

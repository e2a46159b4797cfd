import { useState } from 'react';
import type { RemoteWork } from '../../../../../api/operations/works/works';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { useTill } from '../../../../../ui/navigation/till';
import { useStaffMembers } from '../../../../data/online/use-works';
import { assigneesLabel, STAFF_UNREAD, sameIds } from '../../../../planning/form/assign/assignees';
import { StaffPickerDialog } from '../../../../planning/form/assign/staff-picker-dialog';
import { Field } from '../../../../planning/form/field';
import { SelectField } from '../../../../planning/form/select-field';
import { EditFooter } from '../../section-kit/edit-footer';
import { Labeled } from '../../section-kit/labeled';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';
import type { SectionEdit } from '../../section-kit/section-edit';
import { personName } from '../../section-kit/section-texts';
import { useSectionEditor } from '../plan/use-section-editor';

const WORDING = {
  task: {
    label: 'Assegnata a',
    nobody: "Nessuno: è dell'ufficio",
    hint: "Senza nessuno la mansione è dell'ufficio.",
  },
  intervention: { label: 'Tecnici', nobody: 'Nessuno', hint: null },
} as const;

interface ChiEditorProps {
  work: Pick<RemoteWork, 'kind' | 'assignedStaff' | 'assignedStaffIds'>;
  /** Whoever chooses is one of the technicians, and stays one. */
  self: boolean;
  edit: SectionEdit;
}

const wordingOf = ({ kind }: ChiEditorProps['work']) => WORDING[kind === 'TASK' ? 'task' : 'intervention'];

/** Who does the work. */
export function ChiSection({ onLayout, ...editor }: ChiEditorProps & { onLayout: OnSectionLayout }) {
  const { work, edit } = editor;
  const { label, nobody } = wordingOf(work);
  const names = work.assignedStaff.map(personName).filter(Boolean).join(', ');
  return (
    <SectionCard
      title="Chi"
      onLayout={onLayout}
      onEdit={edit.onStart}
      editor={edit.editing && <ChiEditor {...editor} />}
    >
      <Labeled label={label}>
        <PosText weight="bold" tone={names ? 'default' : 'muted'}>
          {names || nobody}
        </PosText>
      </Labeled>
    </SectionCard>
  );
}

interface Chosen {
  ids: readonly string[];
}

const PLACEHOLDER = { ...STAFF_UNREAD, ready: 'Nessuno' };

function ChiEditor({ work, self, edit }: ChiEditorProps) {
  const { label, hint } = wordingOf(work);
  const { state } = useStaffMembers(useTill().locationId, true);
  const staff = state.status === 'ready' ? state.data : null;
  const [choosing, setChoosing] = useState(false);
  const { draft, change, footer } = useSectionEditor<Chosen, Chosen>({
    edit,
    open: () => ({ from: { ids: work.assignedStaffIds }, draft: { ids: work.assignedStaffIds } }),
    isDirty: (from, to) => !sameIds(from.ids, to.ids),
    patchOf: (from, to) => ({ ok: true, patch: { staff: { before: from.ids, chosen: to.ids } } }),
  });
  const shownHint = work.kind !== 'TASK' && self ? 'Tu resti sempre fra i tecnici.' : hint;
  return (
    <>
      <Field label={label}>
        <SelectField
          accessibilityLabel={label}
          value={staff && assigneesLabel(staff, draft.ids)}
          placeholder={PLACEHOLDER[state.status]}
          disabled={staff === null}
          onPress={() => setChoosing(true)}
        />
      </Field>
      {shownHint && (
        <PosText variant="caption" tone="muted">
          {shownHint}
        </PosText>
      )}
      <EditFooter {...footer} />
      {choosing && staff && (
        <StaffPickerDialog
          staff={staff}
          chosen={draft.ids}
          title={label}
          onClose={() => setChoosing(false)}
          onDone={(ids) => {
            change({ ids });
            setChoosing(false);
          }}
        />
      )}
    </>
  );
}

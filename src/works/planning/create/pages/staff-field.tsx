import { PosText } from '../../../../ui/kit/text/pos-text';
import { assigneesLabel, STAFF_UNREAD } from '../../form/assign/assignees';
import { Field } from '../../form/field';
import { SelectField } from '../../form/select-field';
import { nobodyText } from '../model/create-texts';
import type { CreateWizard } from '../use-create-wizard';

/** Who does the work, for those who may say so. */
export function StaffField({ wizard: { planner, draft, staff, staffIs, open } }: { wizard: CreateWizard }) {
  const label = planner.isTask ? 'Assegnata a' : 'Tecnici';
  return (
    <>
      <Field label={label}>
        <SelectField
          accessibilityLabel={label}
          value={staff && assigneesLabel(staff, draft.assignedStaffIds)}
          placeholder={staffIs === 'ready' ? nobodyText(planner) : STAFF_UNREAD[staffIs]}
          disabled={staff === null}
          onPress={() => open('staff')}
        />
      </Field>
      {!planner.forOffice && (
        <PosText variant="caption" tone="muted">
          Tu resti sempre fra i tecnici.
        </PosText>
      )}
    </>
  );
}

import { useState } from 'react';
import type { StaffMember } from '../../../../api/operations/works/work-planning';
import { fullName } from '../../../../domain/customers/full-name';
import { CheckRow } from '../../../../ui/kit/controls/check-row';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { assignableStaff } from './assignees';

interface StaffPickerDialogProps {
  staff: readonly StaffMember[];
  chosen: readonly string[];
  onDone: (chosen: string[]) => void;
  onClose: () => void;
  title?: string;
}

export function StaffPickerDialog({
  staff,
  chosen: chosenBefore,
  onDone,
  onClose,
  title = 'Assegnata a',
}: StaffPickerDialogProps) {
  const [offeredAnyway] = useState(chosenBefore);
  const [chosen, setChosen] = useState<readonly string[]>(chosenBefore);
  const members = assignableStaff(staff, offeredAnyway);
  const toggle = (id: string) =>
    setChosen((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]));
  return (
    <PosDialog
      visible
      title={title}
      onDismiss={onClose}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
      actions={<PosButton label="Fatto" onPress={() => onDone([...chosen])} />}
    >
      {members.length === 0 && <PosText tone="muted">Non ci sono dipendenti attivi in questa sede.</PosText>}
      {members.map((member) => (
        <CheckRow
          key={member.id}
          listed
          label={fullName(member)}
          on={chosen.includes(member.id)}
          onPress={() => toggle(member.id)}
        />
      ))}
    </PosDialog>
  );
}

import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { joined } from '../../../../domain/joined';
import { Panel } from '../../../../ui/kit/surfaces/panel';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';
import { addressChoiceLabel } from '../../customers/picker/address-texts';
import { Field } from '../../form/field';
import { SelectField } from '../../form/select-field';
import { TextAction } from '../../form/text-action';
import { plannedText, priorityLabel, remindText, staffText } from '../model/create-texts';
import { chosenAddress } from '../model/work-draft';
import { seriesSummary } from '../series/task-series';
import type { CreateWizard } from '../use-create-wizard';

export function SummaryPage({ wizard }: { wizard: CreateWizard }) {
  const { planner, draft, goTo } = wizard;
  const address = chosenAddress(draft);
  const staff = staffText(planner, wizard.staff ?? [], draft.assignedStaffIds);
  const [title, instructions] = [draft.title.trim(), draft.instructions.trim()];
  return (
    <>
      <PosText accessibilityRole="header" variant="title" weight="medium">
        Controlla e crea
      </PosText>
      {planner.choosesCustomer && (
        <>
          <Answer title="CHI" onChange={() => goTo('who')}>
            <PosText weight="medium">{draft.customer?.displayName ?? 'Nessun cliente'}</PosText>
            {draft.customer?.phone && <PosText tone="muted">{draft.customer.phone}</PosText>}
            {planner.choosesStaff && <PosText tone="muted">{`Tecnici: ${staff}`}</PosText>}
          </Answer>
          <Answer title="DOVE" onChange={() => goTo('where')}>
            <PosText>{address ? addressChoiceLabel(address) : 'Nessun indirizzo'}</PosText>
          </Answer>
        </>
      )}
      {planner.isTask && (
        <Answer title="CHI" onChange={() => goTo('when')}>
          <PosText>{staff}</PosText>
        </Answer>
      )}
      <Answer title="COSA" onChange={() => goTo('what')}>
        {title !== '' && <PosText weight="medium">{title}</PosText>}
        {instructions !== '' && <PosText>{instructions}</PosText>}
        {draft.checklistTemplateId !== null && <PosText tone="muted">Con la checklist del modello scelto.</PosText>}
      </Answer>
      <WhenAnswer wizard={wizard} />
      {!planner.isTask && planner.forOffice && <Priority wizard={wizard} />}
    </>
  );
}

function WhenAnswer({ wizard: { planner, draft, series, timeZone, goTo } }: { wizard: CreateWizard }) {
  const isMine = !planner.isTask && !planner.forOffice && !planner.choosesStaff;
  const facts = joined(' · ', isMine && 'Tecnico tu', draft.start && 'stato Pianificato');
  const reminder = planner.isTask ? remindText(draft) : null;
  return (
    <Answer title="QUANDO" onChange={() => goTo('when')}>
      <PosText>{plannedText(draft)}</PosText>
      {facts !== '' && <PosText tone="muted">{facts}</PosText>}
      {series.ready && series.dates && <PosText>{seriesSummary(series.dates, timeZone)}</PosText>}
      {reminder !== null && <PosText tone="muted">{reminder}</PosText>}
    </Answer>
  );
}

function Priority({ wizard: { draft, open } }: { wizard: CreateWizard }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <TextAction label={`Altro (priorità)  ${isOpen ? '▴' : '▾'}`} onPress={() => setOpen(!isOpen)} />
      {isOpen && (
        <Panel>
          <Field label="Priorità">
            <SelectField
              accessibilityLabel="Priorità"
              value={priorityLabel(draft.priority)}
              onPress={() => open('priority')}
            />
          </Field>
        </Panel>
      )}
    </>
  );
}

function Answer({ title, onChange, children }: { title: string; onChange: () => void; children: ReactNode }) {
  return (
    <Panel style={styles.answer}>
      <View style={styles.head}>
        <PosText accessibilityRole="header" variant="caption" tone="primary" weight="bold">
          {title}
        </PosText>
        <TextAction label="Modifica" onPress={onChange} />
      </View>
      {children}
    </Panel>
  );
}

const styles = StyleSheet.create({
  answer: { gap: spacing.xs },
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});

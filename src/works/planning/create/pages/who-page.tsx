import { PosText } from '../../../../ui/kit/text/pos-text';
import { Field } from '../../form/field';
import { Section } from '../../form/section';
import { SelectField } from '../../form/select-field';
import { TextAction } from '../../form/text-action';
import type { CreateWizard } from '../use-create-wizard';
import { StaffField } from './staff-field';

export function WhoPage({ wizard }: { wizard: CreateWizard }) {
  const { planner, draft, open } = wizard;
  return (
    <Section title="Chi è il cliente?">
      <Field label="Cliente">
        <SelectField
          accessibilityLabel="Cliente"
          value={draft.customer?.displayName ?? null}
          placeholder="Scegli il cliente"
          onPress={() => open('customer')}
        />
      </Field>
      {draft.customer?.phone && <PosText tone="muted">{draft.customer.phone}</PosText>}
      {planner.writesCustomers && <TextAction label="+ Nuovo cliente" onPress={() => open('newCustomer')} />}
      {planner.choosesStaff && <StaffField wizard={wizard} />}
    </Section>
  );
}

import { PosText } from '../../../../ui/kit/text/pos-text';
import { addressChoiceLabel } from '../../customers/picker/address-texts';
import { Field } from '../../form/field';
import { Section } from '../../form/section';
import { SelectField } from '../../form/select-field';
import { TextAction } from '../../form/text-action';
import { chosenAddress } from '../model/work-draft';
import type { CreateWizard } from '../use-create-wizard';

export function WherePage({ wizard: { planner, draft, open } }: { wizard: CreateWizard }) {
  const address = chosenAddress(draft);
  const hasNone = draft.customer?.addresses.length === 0;
  return (
    <Section title="Dove si va?">
      {draft.customer ? (
        <>
          <Field label="Indirizzo">
            <SelectField
              accessibilityLabel="Indirizzo"
              value={address && addressChoiceLabel(address)}
              placeholder={hasNone ? 'Il cliente non ha indirizzi' : 'Scegli un indirizzo'}
              disabled={hasNone}
              onPress={() => open('address')}
            />
          </Field>
          {planner.writesCustomers && <TextAction label="+ Nuovo indirizzo" onPress={() => open('newAddress')} />}
        </>
      ) : (
        <PosText tone="muted">Senza cliente non c'è un indirizzo: puoi andare avanti.</PosText>
      )}
    </Section>
  );
}

import type { ComponentType } from 'react';
import { FATTURA_PA_MAX_LENGTH } from '../../../domain/fiscal-identity/fattura-pa-text';
import { ITALIAN_POSTAL_CODE_LENGTH } from '../../../domain/fiscal-identity/fiscal-identity-form';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import type { PosTextInputProps } from '../../../ui/kit/controls/pos-text-input';
import { PosText } from '../../../ui/kit/text/pos-text';
import { FieldRow, TypedField } from '../../planning/customers/new/typed-field';
import {
  PA_OFFICE_CODE_LENGTH,
  type CustomerDraft,
  type CustomerStep,
  type CustomerTexts,
  type CustomerType,
} from './customer-steps';

export const CUSTOMER_TYPE_LABEL: Record<CustomerType, { title: string; hint: string }> = {
  company: {
    title: 'Azienda',
    hint: 'Società, ditta individuale o professionista: nome e cognome oppure denominazione',
  },
  person: { title: 'Privato', hint: 'Persona senza partita IVA' },
  pa: { title: 'Pubblica amministrazione', hint: 'Comuni, scuole, enti pubblici' },
};

export const CUSTOMER_STEP_LABEL: Record<CustomerStep, string> = {
  type: 'Tipo di cliente',
  name: 'Nome',
  vat: 'Partita IVA',
  fiscalCode: 'Codice fiscale',
  recipient: 'Codice destinatario o PEC',
  office: 'Codice ufficio',
  address: 'Sede legale',
};

const TITLE: Record<Exclude<CustomerStep, 'name'>, string> = {
  type: 'Che tipo di cliente è?',
  vat: 'Qual è la partita IVA?',
  fiscalCode: 'Qual è il codice fiscale?',
  recipient: 'Codice destinatario o PEC?',
  office: 'Qual è il codice ufficio?',
  address: 'Dov’è la sede legale?',
};

const NAME_TITLE: Record<CustomerType, string> = {
  company: 'Come si chiama l’azienda?',
  person: 'Come si chiama?',
  pa: 'Qual è la denominazione?',
};

export const stepTitle = (step: CustomerStep, type: CustomerType | null): string =>
  step === 'name' ? NAME_TITLE[type ?? 'company'] : TITLE[step];

interface StepBodyProps {
  draft: CustomerDraft;
  onChange: (changes: Partial<CustomerDraft>) => void;
}

interface DraftFieldProps extends StepBodyProps, Omit<PosTextInputProps, 'onChange'> {
  name: keyof CustomerTexts;
  label: string;
}

const DraftField = ({ draft, onChange, name, ...field }: DraftFieldProps) => (
  <TypedField {...field} value={draft[name]} onChangeText={(text) => onChange({ [name]: text })} />
);

const Caption = ({ text }: { text: string }) => (
  <PosText variant="caption" tone="muted">
    {text}
  </PosText>
);

const TYPES = Object.keys(CUSTOMER_TYPE_LABEL) as CustomerType[];

const TypeStep = ({ draft, onChange }: StepBodyProps) => (
  <>
    {TYPES.map((type) => {
      const look =
        type === draft.type
          ? ({ variant: 'soft', leadingIcon: 'circle-check' } as const)
          : ({ variant: 'outlined', color: 'neutral', leadingIcon: 'circle' } as const);
      return (
        <PosButton key={type} label={CUSTOMER_TYPE_LABEL[type].title} {...look} onPress={() => onChange({ type })} />
      );
    })}
    {draft.type && <Caption text={CUSTOMER_TYPE_LABEL[draft.type].hint} />}
  </>
);

const { denominazione, nome, cognome, indirizzo, numeroCivico, comune } = FATTURA_PA_MAX_LENGTH;

const NameStep = (step: StepBodyProps) => (
  <>
    {step.draft.type !== 'person' && (
      <DraftField {...step} name="companyName" label="Denominazione" maxLength={denominazione} />
    )}
    {step.draft.type === 'company' && (
      <Caption text="Oppure, per una ditta individuale o un professionista, nome e cognome." />
    )}
    {step.draft.type !== 'pa' && (
      <>
        <DraftField {...step} name="firstName" label="Nome" maxLength={nome} />
        <DraftField {...step} name="lastName" label="Cognome" maxLength={cognome} />
      </>
    )}
  </>
);

const VatStep = (step: StepBodyProps) => (
  <>
    <DraftField {...step} name="vatNumber" label="Partita IVA" autoCapitalize="characters" />
    <Caption text="Va bene anche col prefisso del paese, per esempio IT01234567890." />
  </>
);

const FiscalCodeStep = (step: StepBodyProps) => (
  <DraftField {...step} name="fiscalCode" label="Codice fiscale" autoCapitalize="characters" />
);

const RecipientStep = (step: StepBodyProps) => (
  <>
    <DraftField {...step} name="sdiCode" label="Codice destinatario" autoCapitalize="characters" maxLength={7} />
    <DraftField {...step} name="pecEmail" label="PEC" autoCapitalize="none" keyboardType="email-address" />
    <Caption text="Facoltativi: senza, la fattura arriva nel cassetto fiscale del cliente." />
  </>
);

const OfficeStep = (step: StepBodyProps) => (
  <>
    <DraftField
      {...step}
      name="sdiCode"
      label="Codice ufficio"
      autoCapitalize="characters"
      maxLength={PA_OFFICE_CODE_LENGTH}
    />
    <Caption
      text={`Sono sempre 6 caratteri (${step.draft.sdiCode.trim().length} di 6). Il formato della fattura, FPA12, si imposta da solo.`}
    />
  </>
);

const AddressStep = (step: StepBodyProps) => (
  <>
    <FieldRow parts={[2, 1]}>
      <DraftField {...step} name="street" label="Via" maxLength={indirizzo} />
      <DraftField {...step} name="houseNumber" label="Civico" maxLength={numeroCivico} />
    </FieldRow>
    <FieldRow parts={[1, 2]}>
      <DraftField
        {...step}
        name="postalCode"
        label="CAP"
        keyboardType="number-pad"
        maxLength={ITALIAN_POSTAL_CODE_LENGTH}
      />
      <DraftField {...step} name="city" label="Città" maxLength={comune} />
    </FieldRow>
  </>
);

export const STEP_BODY: Record<CustomerStep, ComponentType<StepBodyProps>> = {
  type: TypeStep,
  name: NameStep,
  vat: VatStep,
  fiscalCode: FiscalCodeStep,
  recipient: RecipientStep,
  office: OfficeStep,
  address: AddressStep,
};

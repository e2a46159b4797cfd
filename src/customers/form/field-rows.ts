import { ITALIAN_POSTAL_CODE_LENGTH } from '../../domain/fiscal-identity/fiscal-identity-form';
import { FATTURA_PA_MAX_LENGTH } from '../../domain/fiscal-identity/fattura-pa-text';
import { FISCAL_CODE_PLACEHOLDER } from '../../domain/fiscal-identity/fiscal-code';
import { VAT_NUMBER_PLACEHOLDER } from '../../domain/fiscal-identity/vat-number';
import type { CustomerFieldName } from '../../store/customers/customer-fields';
import type { CustomerFormShape } from '../../store/customers/customer-form';

export interface FieldShape {
  name: CustomerFieldName;
  label: string;
  /** Of six parts of a row. */
  parts: number;
  /** Where a row gives it less, it goes to the next. */
  minWidth: number;
  maxLength?: number;
  hint?: string;
  capitals?: 'characters' | 'none';
}

export const VAT_FIELD: FieldShape = {
  name: 'vatNumber',
  label: 'Partita IVA',
  parts: 3,
  minWidth: 160,
  hint: VAT_NUMBER_PLACEHOLDER,
  capitals: 'characters',
};
export const FISCAL_CODE_FIELD: FieldShape = {
  name: 'fiscalCode',
  label: 'Codice fiscale',
  parts: 3,
  minWidth: 200,
  hint: FISCAL_CODE_PLACEHOLDER,
  capitals: 'characters',
};

const { denominazione, nome, cognome, indirizzo, numeroCivico, comune } = FATTURA_PA_MAX_LENGTH;
const companyName = { name: 'companyName', parts: 6, minWidth: 200, maxLength: denominazione } as const;

export function nameRow({ kind, byDenomination }: CustomerFormShape): FieldShape[] {
  if (kind === 'company') return [{ ...companyName, label: 'Ragione sociale' }];
  if (byDenomination) return [{ ...companyName, label: 'Denominazione' }];
  return [
    { name: 'firstName', label: 'Nome', parts: 3, minWidth: 130, maxLength: nome },
    { name: 'lastName', label: 'Cognome', parts: 3, minWidth: 130, maxLength: cognome },
  ];
}

export const ADDRESS_AND_ROUTE: readonly FieldShape[][] = [
  [
    { name: 'legalStreet', label: 'Indirizzo', parts: 5, minWidth: 180, maxLength: indirizzo },
    { name: 'legalHouseNumber', label: 'Civico', parts: 1, minWidth: 84, maxLength: numeroCivico },
  ],
  [
    { name: 'legalPostalCode', label: 'CAP', parts: 1, minWidth: 84, maxLength: ITALIAN_POSTAL_CODE_LENGTH },
    { name: 'legalCity', label: 'Città', parts: 4, minWidth: 110, maxLength: comune },
    { name: 'legalProvince', label: 'Provincia', parts: 1, minWidth: 72, capitals: 'characters' },
  ],
  [
    { name: 'sdiRecipientCode', label: 'Codice destinatario', parts: 2, minWidth: 140, capitals: 'characters' },
    {
      name: 'pecEmail',
      label: 'PEC',
      parts: 4,
      minWidth: 240,
      hint: 'facoltativa se c’è il codice destinatario',
      capitals: 'none',
    },
  ],
];

export const NOTE_FIELD: FieldShape = { name: 'note', label: 'Nota', parts: 6, minWidth: 200 };

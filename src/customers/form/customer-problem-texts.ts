import type { CustomerProblem } from '../../domain/fiscal-identity/customer-problems';
import type { RecipientRule } from '../../domain/fiscal-identity/fiscal-identity-form';
import type { CustomerFieldName } from '../../store/customers/customer-fields';

/** A field that an invoice puts limits to. */
const MEASURED: Partial<Record<string, { label: string; one: string }>> = {
  companyName: { label: 'Ragione sociale', one: 'una ragione sociale' },
  firstName: { label: 'Nome', one: 'un nome' },
  lastName: { label: 'Cognome', one: 'un cognome' },
  vatNumber: { label: 'Partita IVA', one: 'una partita IVA' },
  fiscalCode: { label: 'Codice fiscale', one: 'un codice fiscale' },
  legalStreet: { label: 'Indirizzo', one: 'un indirizzo' },
  legalHouseNumber: { label: 'Civico', one: 'un civico' },
  legalPostalCode: { label: 'CAP', one: 'un CAP' },
  legalCity: { label: 'Città', one: 'una città' },
  legalProvince: { label: 'Provincia', one: 'una provincia' },
};

type FormProblem = CustomerProblem | { rule: RecipientRule };

interface Description {
  /** In the list of all that is missing. */
  short: string;
  text: string;
  fields: readonly CustomerFieldName[];
}

type Measured = 'sdi_text_too_long' | 'sdi_text_unrepresentable';

const INVALID_FISCAL_CODE: Description = {
  short: 'un codice fiscale valido',
  text: 'Un codice fiscale valido.',
  fields: ['fiscalCode'],
};

const DESCRIPTIONS: Record<Exclude<FormProblem['rule'], Measured | 'legal_field_required'>, Description> = {
  customer_type_conflict: {
    short: 'o ragione sociale o nome e cognome, non tutti e due',
    text: 'O la ragione sociale, o nome e cognome: non tutti e due.',
    fields: ['companyName', 'firstName', 'lastName'],
  },
  first_name_requires_last_name: { short: 'cognome', text: 'Il cognome, insieme al nome.', fields: ['lastName'] },
  last_name_requires_first_name: { short: 'nome', text: 'Il nome, insieme al cognome.', fields: ['firstName'] },
  customer_type_missing: {
    short: 'ragione sociale o nome e cognome',
    text: 'La ragione sociale, oppure nome e cognome.',
    fields: ['companyName'],
  },
  vat_number_prefix_required: {
    short: 'codice paese della partita IVA',
    text: 'Scrivi IT davanti alla partita IVA, per esempio IT01234567890.',
    fields: ['vatNumber'],
  },
  vat_number_invalid: {
    short: 'una partita IVA valida',
    text: 'Una partita IVA valida per il suo paese.',
    fields: ['vatNumber'],
  },
  fiscal_code_invalid: INVALID_FISCAL_CODE,
  // Only of customers abroad, whose country this form doesn't know.
  foreign_tax_id_invalid: INVALID_FISCAL_CODE,
  sdi_postal_code_invalid: {
    short: 'un CAP di 5 cifre',
    text: 'Un CAP di 5 cifre.',
    fields: ['legalPostalCode'],
  },
  sdi_province_invalid: {
    short: 'la provincia in sigla di 2 lettere',
    text: 'La provincia in sigla di 2 lettere, per esempio MI.',
    fields: ['legalProvince'],
  },
  sdi_code_invalid: {
    short: 'un codice destinatario di 7 caratteri',
    text: 'Un codice destinatario di 7 caratteri, o 6 per la pubblica amministrazione.',
    fields: ['sdiRecipientCode'],
  },
  pec_email_invalid: {
    short: 'una PEC valida',
    text: 'Una PEC valida, per esempio nome@pec.it.',
    fields: ['pecEmail'],
  },
};

const ADDRESS = {
  legalStreet: { short: 'indirizzo', text: "L'indirizzo della sede legale." },
  legalPostalCode: { short: 'CAP', text: 'Il CAP.' },
  legalCity: { short: 'città', text: 'La città.' },
};

export function describeProblem(problem: FormProblem): Description {
  if (problem.rule === 'legal_field_required') return { ...ADDRESS[problem.field], fields: [problem.field] };
  if (problem.rule !== 'sdi_text_too_long' && problem.rule !== 'sdi_text_unrepresentable') {
    return DESCRIPTIONS[problem.rule];
  }
  const { label, one } = MEASURED[problem.field]!;
  const fields = [problem.field as CustomerFieldName];
  if (problem.rule === 'sdi_text_too_long') {
    const { max, length } = problem;
    return {
      short: `${one} di al massimo ${max} caratteri (ora ${length})`,
      text: `${label}: al massimo ${max} caratteri per la fattura elettronica (ora ${length}).`,
      fields,
    };
  }
  const characters = Array.from(problem.characters, (character) => `«${character}»`).join(', ');
  return {
    short: `${one} senza ${characters}`,
    text: `${label}: la fattura elettronica non accetta ${characters}.`,
    fields,
  };
}

import type { CustomerRule } from './customer-rules';

const GONE =
  'La scheda di questo cliente non c’è più, forse è stata unita a un’altra: cercalo di nuovo e rifai la modifica lì.';
const ADDRESS_GONE = 'Questo indirizzo non c’è più nella scheda del cliente: scrivilo di nuovo.';
const CONTACT_GONE = 'Questo contatto non c’è più nella scheda del cliente: scrivilo di nuovo.';
const BOTH_NAMES = 'Nome e cognome vanno scritti tutti e due.';

/** Why the cloud didn't take what was typed about a customer. */
export const CUSTOMER_RULE_TEXTS: Record<CustomerRule, string> = {
  customer_id_taken: 'Questo cliente c’è già su Brimel.',
  contact_id_taken: 'Questo contatto c’è già su Brimel.',
  address_id_taken: 'Questo indirizzo c’è già su Brimel.',
  customer_fiscal_duplicate:
    'Esiste già un’altra scheda con gli stessi dati fiscali: correggi partita IVA o codice fiscale, o fai sistemare le schede in ufficio.',
  customer_type_missing: 'Scrivi la denominazione, oppure nome e cognome.',
  customer_type_conflict: 'Scrivi la denominazione oppure nome e cognome, non tutti e due.',
  fiscal_identifier_required: 'Inserisci almeno la partita IVA o il codice fiscale.',
  first_name_requires_last_name: BOTH_NAMES,
  last_name_requires_first_name: BOTH_NAMES,
  customer_location_ambiguous: 'Questo cliente risulta in più sedi: chiedi all’ufficio quale scheda usare.',
  customer_business_mismatch: 'Questo cliente è di un’altra azienda: cercalo di nuovo fra quelli di questa sede.',
  customer_already_fiscal: 'Questo cliente ha già i dati fiscali: ricarica per vederli.',
  contact_recipient_required: 'Di un contatto serve almeno il nome, il telefono o l’e-mail.',
  address_field_required: 'Dell’indirizzo servono via, CAP e città.',
  vat_number_invalid:
    'Brimel non ha salvato il cliente: la partita IVA non è valida per il suo paese. Correggi il cliente.',
  sdi_recipient_code_invalid: 'Il codice ufficio di una pubblica amministrazione ha sempre 6 caratteri.',
  customer_has_documents:
    'Questo cliente ha già dei documenti: partita IVA e codice fiscale non si possono togliere, il resto rifallo.',
  customer_not_found: GONE,
  contact_customer_business_mismatch: CONTACT_GONE,
  contact_address_customer_mismatch: ADDRESS_GONE,
  contact_location_mismatch: CONTACT_GONE,
  address_customer_business_mismatch: ADDRESS_GONE,
  address_location_mismatch: ADDRESS_GONE,
};

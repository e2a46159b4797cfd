import type { CustomerSeed } from '../form/customer-draft';

/** What somebody searched for in vain begins the new customer: a number, a code, or else a name. */
export function seedFromSearch(text: string): CustomerSeed | null {
  const typed = text.trim();
  if (typed === '') return null;
  const compact = typed.replace(/\s/g, '').toUpperCase();
  if (/^([A-Z]{2})?\d{11}$/.test(compact)) return { fields: { vatNumber: compact } };
  if (/^(?=.*\d)[A-Z\d]{16}$/.test(compact)) return { fields: { fiscalCode: compact } };
  return { fields: { companyName: typed } };
}

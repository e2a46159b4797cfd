/** Who a customer is to the tax office. Absent, null and blank all mean that it isn't known. */
export interface FiscalIdentity {
  companyName?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  vatNumber?: string | null;
  fiscalCode?: string | null;
  legalStreet?: string | null;
  legalHouseNumber?: string | null;
  legalPostalCode?: string | null;
  legalCity?: string | null;
  legalProvince?: string | null;
  legalCountry?: string | null;
}

export const textOf = (value: string | null | undefined): string => value?.trim() ?? '';

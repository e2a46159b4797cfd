export interface Person {
  firstName?: string | null;
  lastName?: string | null;
}

export interface Customer extends Person {
  companyName?: string | null;
}

/** Empty for somebody without a name. */
export const fullName = ({ firstName, lastName }: Person): string =>
  `${firstName?.trim() ?? ''} ${lastName?.trim() ?? ''}`.trim();

/** A business goes by its own name, whoever stands for it. Empty without any. */
export const customerName = (customer: Customer): string => customer.companyName?.trim() || fullName(customer);

interface Person {
  firstName: string | null;
  lastName: string | null;
}

/** The contact's own name before the customer's, a business's before a person's. */
export const contactDisplayName = (
  contact: Person & { denomination: string | null },
  customer: Person & { companyName: string | null },
): string => contact.denomination?.trim() || fullName(contact) || customer.companyName?.trim() || fullName(customer);

const fullName = ({ firstName, lastName }: Person) => `${firstName?.trim() ?? ''} ${lastName?.trim() ?? ''}`.trim();

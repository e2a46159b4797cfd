export interface OperatorProfile {
  firstName?: string | null;
  lastName?: string | null;
  email?: string | null;
}

/** How the till calls whoever is at work; null when the profile doesn't tell. */
export function operatorDisplayName({ firstName, lastName, email }: OperatorProfile): string | null {
  const names = [firstName, lastName].map((name) => name?.trim()).filter(Boolean);
  return names.join(' ') || email?.trim() || null;
}

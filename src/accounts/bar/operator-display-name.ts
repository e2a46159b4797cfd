import { fullName } from '../../domain/customers/full-name';

export interface OperatorProfile {
  firstName?: string | null;
  lastName?: string | null;
  email?: string | null;
}

/** How the till calls whoever is at work; null when the profile doesn't tell. */
export const operatorDisplayName = (profile: OperatorProfile): string | null =>
  fullName(profile) || profile.email?.trim() || null;

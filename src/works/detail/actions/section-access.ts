import type { WorkCapabilities } from '../../../domain/works/capabilities';

/** What may be changed in the sections of a work's page. */
export interface SectionAccess {
  lavoro: { instructions: boolean; performed: boolean };
  quando: boolean;
  dove: boolean;
}

interface WorkFacts {
  status: string;
  /** An invoice has been made of it. */
  locked: boolean;
  /** The customer has an address to choose. */
  hasAddresses: boolean;
  isTask: boolean;
}

export function sectionAccess(
  caps: WorkCapabilities,
  { status, locked, hasAddresses, isTask }: WorkFacts,
): SectionAccess {
  const isOpen = status !== 'canceled';
  const plan = caps.create && !locked && isOpen;
  return {
    // What was done can still be told after the invoice.
    lavoro: { instructions: plan, performed: caps.report && isOpen && !isTask },
    quando: plan,
    dove: plan && hasAddresses,
  };
}

export const lavoroEditable = ({ lavoro }: SectionAccess): boolean => lavoro.instructions || lavoro.performed;

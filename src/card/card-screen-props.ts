import type { CatalogCardTerminal } from '../store/catalogue/records';

/** The diagnostics of a card terminal, as the choice of the till opens them. */
export interface CardScreenProps {
  terminal: CatalogCardTerminal | null;
  unusableReason: string | null;
  /** Where the terminal comes from. */
  sourceNote: string | null;
  onBack: () => void;
}

import { COMMAND_IN_PROGRESS_TEXT, NOT_HUB_TEXT } from '../print/texts/off-reasons';

/** What the tabs of the hub's page need to have commands run. */
export interface Commanding {
  busy: boolean;
  /** This device speaks for the location. */
  isHub: boolean;
}

export const hubCommandReason = ({ busy, isHub }: Commanding): string | null =>
  (isHub ? null : NOT_HUB_TEXT) ?? (busy ? COMMAND_IN_PROGRESS_TEXT : null);

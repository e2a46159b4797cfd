import type { LocalDb } from '../../store/local-db';
import { hasPermission } from '../../store/permissions/active-permissions';

// Why somebody can't do with the printers what they are about to do.

export const NOT_FISCAL_HUB_TEXT = 'questa cassa non è l’hub fiscale';
export const NOT_HUB_TEXT = 'l’hub di questa sede è un altro dispositivo';
export const COMMAND_IN_PROGRESS_TEXT = 'un comando è in corso';
export const ACTION_IN_PROGRESS_TEXT = 'un’azione è in corso';
export const NOT_STORED_TEXT = 'la cassa non è riuscita a registrarlo. Riprova';

/** Null for whoever may decide about fiscal documents. */
export const hubControlReason = (db: LocalDb, locationId: string): string | null =>
  hasPermission(db, locationId, 'hub.control')
    ? null
    : 'Serve un utente che può comandare l’hub (cassiere o responsabile)';

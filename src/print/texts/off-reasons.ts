import type { AdapterCapabilities } from '../../printers/fiscal/fiscal-make';
import type { LocalDb } from '../../store/local-db';
import { hasPermission } from '../../store/permissions/active-permissions';

// Why somebody can't do with the printers what they are about to do.

export const NOT_FISCAL_HUB_TEXT = 'questa cassa non è l’hub fiscale';
export const NOT_HUB_TEXT = 'l’hub di questa sede è un altro dispositivo';
export const COMMAND_IN_PROGRESS_TEXT = 'un comando è in corso';
export const ACTION_IN_PROGRESS_TEXT = 'un’azione è in corso';
export const NOT_STORED_TEXT = 'la cassa non è riuscita a registrarlo. Riprova';
export const CLAIM_LOST_TEXT = 'un altro dispositivo ha preso questa cassa';
export const STOPPED_TEXT = 'la stampa è stata fermata';
export const NO_FISCAL_PRINTER_TEXT = 'nessuna stampante fiscale attiva per questa cassa';
export const PRINTER_OFF_TEXT = 'questa stampante è disattivata';
export const PRINTING_TEXT = 'sta stampando in questo momento';

/** What a make of fiscal printers can't be asked for. */
export const NOT_OFFERED_TEXTS = {
  info: 'questa stampante non espone la lettura dati',
  configure: 'questa stampante non espone la configurazione',
  settings: 'questa stampante non espone la lettura delle impostazioni',
  zReport: "questa stampante non espone l'ultima chiusura Z",
  ereceiptOutcomes: "questa stampante non espone l'esito del singolo scontrino digitale",
} satisfies Partial<Record<keyof AdapterCapabilities, string>>;

/** Null for whoever may decide about fiscal documents. */
export const hubControlReason = (db: LocalDb, locationId: string): string | null =>
  hasPermission(db, locationId, 'hub.control')
    ? null
    : 'Serve un utente che può comandare l’hub (cassiere o responsabile)';

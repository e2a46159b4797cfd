import type { HubDeps } from '../../links/hub/hub-deps';
import { hhmm } from '../../print/texts/describe-job';
import { healthText } from '../../print/texts/health-text';
import type { PrinterHealth } from '../../printers/fiscal/readings/printer-health';
import type { CatalogFiscalPrinter, CatalogPrinter } from '../../store/catalogue/records';

/** What the head of a printer's card says. */
export interface PrinterFacts {
  name: string;
  meta: string;
  /** Null for a printer that nobody has heard of yet. */
  health: PrinterHealth | null;
  note?: string;
}

type Hub = Pick<HubDeps, 'printerReadings'>;

const NO_ADDRESS = 'senza indirizzo';

export const rtFacts = (hub: Hub, { id, name, vendor, ip }: CatalogFiscalPrinter): PrinterFacts =>
  factsOf(hub, { id, name, about: [vendor?.trim() || 'vendor non impostato', ip?.trim() || NO_ADDRESS] });

export const ticketPrinterFacts = (
  hub: Hub,
  { id, name, connectionType, address }: Pick<CatalogPrinter, 'id' | 'name' | 'connectionType' | 'address'>,
): PrinterFacts => ({
  ...factsOf(hub, {
    id,
    name,
    about: ['ESC/POS', connectionType === 'sunmi_internal' ? 'stampante integrata' : address?.trim() || NO_ADDRESS],
  }),
  note: '(nessuna azione fiscale)',
});

function factsOf(hub: Hub, { id, name, about }: { id: string; name: string; about: string[] }): PrinterFacts {
  const reading = hub.printerReadings().findLast(({ printerId }) => printerId === id);
  const { health = null, at = null, detail = null } = reading ?? {};
  const isRead = health !== null || at !== null;
  const state = isRead
    ? `${healthText(health ?? 'out_of_service', detail)} · ${at === null ? 'mai letto' : `letto alle ${hhmm(at)}`}`
    : 'nessuna lettura da questa cassa';
  return { name, meta: [...about, state].join(' · '), health: isRead ? (health ?? 'out_of_service') : null };
}

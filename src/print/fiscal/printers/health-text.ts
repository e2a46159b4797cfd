import type { PrinterHealth } from '../../../printers/fiscal/readings/printer-health';

const HEALTH_LABEL: Record<PrinterHealth, string> = {
  ok: 'ok',
  no_paper: 'carta finita',
  paper_low: 'carta in esaurimento',
  needs_z_closure: 'serve la chiusura fiscale (Z)',
  out_of_service: 'fuori servizio',
};

/** `detail` is what the printer itself says of it. */
export const healthText = (health: PrinterHealth, detail: string | null): string =>
  detail ? `${HEALTH_LABEL[health]} (${detail})` : HEALTH_LABEL[health];

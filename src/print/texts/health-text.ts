import type { PrinterHealth } from '../../printers/fiscal/readings/printer-health';

export const HEALTH_LABEL: Record<PrinterHealth, string> = {
  ok: 'ok',
  no_paper: 'carta finita',
  paper_low: 'carta in esaurimento',
  needs_z_closure: 'serve la chiusura fiscale (Z)',
  out_of_service: 'fuori servizio',
};

/** `detail` is what the printer itself says of its trouble. */
export const healthText = (health: PrinterHealth, detail: string | null = null): string =>
  `${HEALTH_LABEL[health]}${detail ? ` (${detail})` : ''}`;

/** Why a document waits. */
export const notReadyText = (health: PrinterHealth, detail: string | null = null): string =>
  `${healthText(health, detail)}: riparte quando la stampante è pronta`;

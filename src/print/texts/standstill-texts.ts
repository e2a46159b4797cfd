import type { PrinterHealth } from '../../printers/fiscal/readings/printer-health';
import { healthText } from './health-text';

/** Why nothing prints although nothing is wrong with what was to be printed. */
export interface Standstill {
  /** A few words for a headline. */
  label: string;
  /** A sentence without its full stop, with what to do. */
  text: string;
}

/** Without its name where nobody knows it any more. */
export const printerText = (name: string | null): string => (name ? `la stampante «${name}»` : 'la stampante');

export const notPrinting = (printer: string) => `«${printer}» non stampa`;

export function printersInTrouble(printers: readonly { name: string; health: PrinterHealth }[]): Standstill {
  const each = printers.map(({ name, health }) => `«${name}»: ${healthText(health)}`).join(', ');
  const text = `${each}. Gli scontrini partono da soli appena stampa di nuovo`;
  return { label: printers.length === 1 ? notPrinting(printers[0]!.name) : 'Le stampanti fiscali non stampano', text };
}

export const PAUSED: Standstill = {
  label: 'Stampa in pausa',
  text: 'la stampa è in pausa: scontrini e comande aspettano, finché qualcuno tocca «Riprendi» in Hub › Adesso',
};

export const CLOSING: Standstill = {
  label: 'Chiusura fiscale in corso',
  text: 'la giornata fiscale si chiude: gli scontrini escono da soli appena comincia quella nuova (di notte, poco dopo mezzanotte)',
};

export const Z_FAILED: Standstill = {
  label: 'Chiusura fiscale non riuscita',
  text: 'la stampante fiscale non fa la chiusura Z, e prima non stampa altro. Riprova da «Chiusura cassa», che dice perché: poi gli scontrini escono da soli',
};

export const BLOCKED: Standstill = {
  label: 'Scontrini bloccati',
  text: 'una stampante fiscale ha emesso più scontrini di quanti ne risultano, e la sede è ferma. Si sblocca dall’amministrazione, con «Sblocca»',
};

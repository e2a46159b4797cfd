import type { CatalogCardTerminal } from '../store/catalogue/records';

const UNUSABLE_TEXTS = {
  disabled: 'spento su Dispositivi: resta nell’elenco e non si usa',
  no_address: 'senza indirizzo: ip e porta si completano su Dispositivi',
  no_tid: 'senza TID valido (otto cifre al massimo): va completato su Dispositivi',
};

export type CardTerminalFault = keyof typeof UNUSABLE_TEXTS;

export const NO_TERMINAL_TEXT =
  'nessun terminale carta scelto per questa cassa: torna indietro e scegline uno nel riquadro «Terminale carta».';

export function cardTerminalUnusable({ enabled, ip, port, tid }: CatalogCardTerminal): CardTerminalFault | null {
  if (!enabled) return 'disabled';
  if (!ip?.trim() || !Number.isInteger(port) || port! <= 0) return 'no_address';
  return tid !== null && /^\d{1,8}$/.test(tid) ? null : 'no_tid';
}

export function cardTerminalUnusableReason(terminal: CatalogCardTerminal | null): string | null {
  if (!terminal) return NO_TERMINAL_TEXT;
  const fault = cardTerminalUnusable(terminal);
  return fault && UNUSABLE_TEXTS[fault];
}

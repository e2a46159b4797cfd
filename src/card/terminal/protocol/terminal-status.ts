/** What a terminal says of itself. */
export const TERMINAL_STATUS_MEANING = {
  '0': 'Non configurato',
  '1': 'Configurato, nessuna DLL',
  '2': 'Operativo (dopo DLL)',
  '3': 'Non allineato (richiesta prima DLL)',
  '4': 'Chiave KMPB/KPOS corrotta (richiesta prima DLL)',
  '5': 'DLL sollecitata da GT in sospeso',
  '6': 'Richiesta aggiornamento SW remoto in sospeso',
};

export type TerminalStatus = keyof typeof TERMINAL_STATUS_MEANING;

/** The only state in which payments are expected to work. */
export const TERMINAL_STATUS_OPERATIVE: TerminalStatus = '2';

export const isKnownTerminalStatus = (code: string): code is TerminalStatus =>
  Object.hasOwn(TERMINAL_STATUS_MEANING, code);

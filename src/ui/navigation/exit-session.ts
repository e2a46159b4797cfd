import { createContext, use } from 'react';
import { log } from '../../platform/log';

const ExitSession = createContext(() => {
  log.error('nav: uscita dalla sessione richiesta senza ExitSessionProvider');
});

export const ExitSessionProvider = ExitSession.Provider;
export const useExitSession = (): (() => void) => use(ExitSession);

import { createContext, use } from 'react';

const CloseAlertPanel = createContext(() => {});

/** Hands the open panel's way out to everything in it. */
export const AlertPanelCloseProvider = CloseAlertPanel.Provider;
export const useCloseAlertPanel = (): (() => void) => use(CloseAlertPanel);

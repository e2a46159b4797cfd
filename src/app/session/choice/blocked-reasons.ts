export const OFFLINE_CHANGE_REASON = 'per cambiare cassa serve la rete';
export const LOCATION_GONE_REASON = 'questa sede non esiste più: scegline un’altra';
export const PERMISSIONS_WAIT_REASON = 'Aspetto i permessi della sede…';
export const PERMISSIONS_MISSING_REASON = 'I permessi della sede non sono ancora arrivati: controlla la rete e riprova';

/** Without the network the device reopens what it had; one that had nothing may choose from what it knows. */
export const changeBlockedReason = (of: {
  online: boolean;
  savedIsGone: boolean;
  savedId: string | null;
  optionId: string;
}): string | null =>
  of.online || of.savedIsGone || of.savedId === null || of.savedId === of.optionId ? null : OFFLINE_CHANGE_REASON;

interface ConfirmState {
  online: boolean;
  locationCount: number;
  locationGone: boolean;
  locationId: string | null;
  /** On a handheld its mother till. */
  terminalId: string | null;
  terminalCount: number;
  menuId: string | null;
  menuCount: number;
}

/** What is still missing before the till can open; null when nothing is. */
export function confirmBlockedReason(choice: ConfirmState): string | null {
  const { online } = choice;
  if (choice.locationCount === 0) return 'Nessuna sede in memoria: serve un accesso con la rete accesa';
  if (choice.locationId === null) return 'Scegli la sede';
  if (choice.locationGone) return LOCATION_GONE_REASON;
  if (choice.terminalCount === 0) {
    return online
      ? 'Questa sede non ha casse configurate: si aggiungono da Dispositivi, sull’amministrazione'
      : 'Nessuna cassa in memoria per questa sede: serve la rete per scaricarle';
  }
  if (choice.terminalId === null) return 'Scegli la cassa';
  if (choice.menuCount === 0) {
    return online
      ? 'Questa sede non ha menu pubblicati: si pubblicano da Menu, sull’amministrazione'
      : 'Nessun menu in memoria per questa sede: serve la rete per scaricarlo';
  }
  return choice.menuId === null ? 'Scegli il menu' : null;
}

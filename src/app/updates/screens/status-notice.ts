import { counted } from '../../../domain/counted';
import type { UpdateAudience } from '../app-at-work';
import type { UpdateDialogModel } from '../update-decision';

interface StatusNotice {
  title: string;
  hint?: string;
}

export const DOWNLOADING = 'Scaricamento in corso';

/** How the update is getting on; null while there is nothing to say. */
export function statusNotice(status: UpdateDialogModel['status'], audience: UpdateAudience): StatusNotice | null {
  const isTill = audience === 'till';
  switch (status.kind) {
    case 'sending': {
      const left = counted(status.remaining, 'rimasta', 'rimaste');
      return isTill
        ? {
            title: `Invio delle operazioni in sospeso: ${left}`,
            hint: "Non chiudere l'app. Appena finito, la cassa si riavvia.",
          }
        : { title: `Invio delle modifiche: ${left}`, hint: "Appena finito, l'app si riavvia." };
    }
    case 'offline': {
      const waiting = isTill
        ? counted(status.remaining, 'operazione', 'operazioni')
        : counted(status.remaining, 'modifica', 'modifiche');
      return {
        title: `Senza rete: ${waiting} in attesa`,
        hint: "L'aggiornamento riparte da solo appena torna la connessione.",
      };
    }
    case 'sent':
      return { title: isTill ? 'Operazioni inviate' : 'Modifiche inviate', hint: 'Puoi aggiornare.' };
    case 'restarting':
      return { title: 'Riavvio in corso…', hint: 'Ci vogliono pochi secondi.' };
    case 'reload-failed':
      return { title: 'Riavvio non riuscito', hint: 'Premi «Riprova ora».' };
    case 'downloading':
      return { title: DOWNLOADING };
    case 'failed':
      return { title: 'Scaricamento non riuscito', hint: 'Si riprova da solo ogni quindici minuti.' };
    default:
      return null;
  }
}

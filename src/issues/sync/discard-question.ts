import { isFiscalReportKind } from '../../domain/commands/command-kinds';
import type { FlaggedCommand } from '../../sync/outbox/queue/outbox-queries';
import type { DiscardScope } from '../../sync/send/discards/discard-scope';
import { lostReportText } from './lost-report-text';

interface Discarding {
  command: FlaggedCommand;
  scope: DiscardScope;
}

/** What somebody has to know before they give up a gesture for good. */
export function discardQuestion({ command, scope }: Discarding): { title: string; consequence: string } {
  const { takesTheOrder, along, kept } = scope;
  if (isFiscalReportKind(command.kind)) {
    return { title: 'Lasciarlo fuori da Brimel?', consequence: lostReportText(command) };
  }
  if (!takesTheOrder) {
    return {
      title: 'Scartare questo gesto?',
      consequence:
        'Non verrà mai mandato al server: questa cassa e il server resteranno in disaccordo su di esso, e gli altri gesti dello stesso ordine ripartiranno.',
    };
  }
  return {
    title: 'Scartare questo ordine?',
    consequence: `Non verrà mai mandato al server.${alongText(along)}${keptText(kept)}`,
  };
}

function alongText(along: number): string {
  if (along === 0) return '';
  if (along === 1) return ' Scarta anche l’altra operazione di questo ordine.';
  return ` Scarta anche le altre ${along} operazioni di questo ordine.`;
}

function keptText(kept: number): string {
  if (kept === 0) return ' Il server non avrà mai questo ordine: su questa cassa si annulla.';
  if (kept === 1)
    return ' Un incasso o una chiusura dello stesso ordine resta in coda, fermo: non si scarta mai da solo.';
  return ` ${kept} fra incassi e chiusure dello stesso ordine restano in coda, fermi: non si scartano mai da soli.`;
}

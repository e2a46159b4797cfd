import { serverAnswered, type GraphqlRequestError } from '../../../api/graphql-executor';
import { isFiscalReportKind } from '../../../domain/commands/command-kinds';
import { log } from '../../../platform/log';
import { markUnanswered, park } from '../../outbox/queue/command-moves';
import { PERMISSION_MISSING_RULE } from '../../outbox/queue/command-state';
import type { Sending } from '../command-sender';
import { messageOf } from '../../../domain/message-of';
import type { SendOutcome } from '../send-outcome';
import { flagged, flagTextOf, retried, sentTooSoon, type Refusal, type RefusalReading } from './refusal';
import { settleByRule } from './settle-by-rule';

/** Settles a command whose call has failed. `readRefusal` knows what a refusal means to its kind alone. */
export function settleFailure(
  sending: Sending,
  error: unknown,
  afterMs: number,
  readRefusal?: RefusalReading,
): SendOutcome | Promise<SendOutcome> {
  const { db, command } = sending;
  const { kind, id } = command;
  if (!serverAnswered(error)) {
    const message = messageOf(error);
    log.warn('sync: nessuna risposta dal server, si ritenta senza contare il tentativo', {
      kind,
      id,
      afterMs,
      message,
    });
    markUnanswered(db, id, message);
    return 'unanswered';
  }
  const refusal: Refusal = { ...sending, error };
  return (
    readCallersFault(refusal) ?? readRefusal?.(refusal) ?? settleByRule(refusal) ?? retried(refusal, UNKNOWN_REASON)
  );
}

const UNKNOWN_REASON = 'sync: il server ha rifiutato con una ragione che questa versione non conosce, si ritenta';

/** The command itself is fine: it came too soon, or from somebody who may not send it. */
const readCallersFault: RefusalReading = (refusal) => {
  const { db, command, error } = refusal;
  const { kind, id } = command;
  const sentAway = sentAwayText(error);
  if (sentAway !== null) return sentTooSoon(refusal, sentAway);
  if (error.code !== 'PERMISSION_DENIED') return null;
  if (isFiscalReportKind(kind)) {
    // It tells of something that was printed, so it is never given up for want of a right.
    log.warn('sync: resoconto fiscale rifiutato per permesso, in attesa di un utente abilitato', { kind, id });
    park(db, id, flagTextOf(PERMISSION_MISSING_RULE, refusal));
    return 'parked';
  }
  return flagged(refusal, PERMISSION_MISSING_RULE, 'sync: comando rifiutato per permesso mancante, segnalato');
};

/** Null when the cloud has looked at the command. */
function sentAwayText({ code, httpStatus }: GraphqlRequestError): string | null {
  if (code === 'THROTTLED')
    return 'sync: limite di frequenza del server, comando lasciato in coda senza contare il tentativo';
  // A till that doesn't know the cloud's time yet may take a session that has expired for a valid one.
  if (code === 'UNAUTHENTICATED' || httpStatus === 401)
    return 'sync: sessione scaduta per il server, comando lasciato in coda senza contare il tentativo';
  return null;
}

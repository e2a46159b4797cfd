import { BLOCKED, PAUSED, type Standstill } from '../../../print/texts/standstill-texts';
import { unconfirmedPrinters } from '../../../store/settings/printer-certificates';
import { standstillOf, terminalIdFromClientId, type HubPresenceSample, type TillStandstill } from '../../hub-presence';
import type { HubDeps } from '../hub-deps';

const LOOK_EVERY_MS = 5000;

const NO_ANSWER: Standstill = {
  label: 'Stampante fiscale non raggiungibile',
  text: 'nessuna stampante fiscale risponde. Controlla che siano accese e collegate: gli scontrini partono da soli',
};

const NOT_CONFIRMED: Standstill = {
  label: 'Stampante fiscale da confermare',
  text: 'la stampante fiscale ha un certificato nuovo: conferma lì, in Hub › Adesso, che è la vostra, e gli scontrini partono da soli',
};

type Hub = Pick<HubDeps, 'db' | 'fiscalPrinters' | 'queue' | 'fiscalTrouble'>;

/** Why nothing prints here; null while something would, or nobody waits for it. */
function readStandstill({ db, fiscalPrinters, queue, fiscalTrouble }: Hub): Standstill | null {
  const trouble = fiscalTrouble();
  const { waiting, unreachable } = queue.snapshot().fiscal;
  if (trouble === PAUSED || trouble === BLOCKED) return trouble;
  if (waiting === 0) return null;
  if (!unreachable) return trouble;
  return unconfirmedPrinters(db, fiscalPrinters).length > 0 ? NOT_CONFIRMED : NO_ANSWER;
}

/** What the handhelds of a till have to know: why nothing prints there, or else at the location's hub. */
export function standstillForHandhelds(
  till: (Hub & Pick<HubDeps, 'terminalId'>) | null,
  hub: HubPresenceSample | null,
  now: number,
): TillStandstill | null {
  const here = till && readStandstill(till);
  if (here) return { terminalId: till.terminalId, ...here };
  const there = hub && standstillOf(hub, now);
  const hubId = hub && terminalIdFromClientId(hub.presence.clientId);
  return there && hubId !== null ? { terminalId: hubId, ...there } : null;
}

/** Tells the other tills of the location why their receipts wait. Answers what ends it. */
export function watchStandstill(hub: Hub, tell: (standstill: Standstill | null) => Promise<void>): () => void {
  const look = () => void tell(readStandstill(hub));
  look();
  const timer = setInterval(look, LOOK_EVERY_MS);
  return () => clearInterval(timer);
}

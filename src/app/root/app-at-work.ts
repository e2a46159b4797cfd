import { isMoneyInFlight, moneyInHand } from '../../checkout/money-in-hand';
import { isUploadableKind } from '../../print/ledger/ledger-entry';
import { ledgerPrinting } from '../../print/ledger/ledger-reads';
import { pendingCount } from '../../sync/outbox/queue/outbox-queries';
import type { AppAtWork } from '../updates/app-at-work';
import { isSignedIn, type Phase } from './phase';
import type { TillRoot } from './till-root';

const WITHOUT_TILL: ReadonlySet<Phase['name']> = new Set(['offline', 'noTill']);

/** The till as an update sees it. */
export function appAtWork(root: TillRoot): AppAtWork {
  const { db, engine } = root.stack;
  return {
    audience: () => (WITHOUT_TILL.has(root.getPhase().name) ? 'employee' : 'till'),
    queue() {
      if (!isSignedIn(root.getPhase())) return null;
      const { online, contacted } = engine.status();
      return { pending: pendingCount(db), isOnline: online || !contacted };
    },
    sendNow: () => engine.kick(),
    isMoneyInFlight: () => isMoneyInFlight(db),
    isFiscalPrinting: () => ledgerPrinting(db).some(({ kind }) => isUploadableKind(kind)),
    onChange(listener) {
      root.subscribe(listener);
      root.cardInFlight.subscribe(listener);
      moneyInHand().subscribe(listener);
    },
  };
}

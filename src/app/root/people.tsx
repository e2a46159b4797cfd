import { useSyncExternalStore } from 'react';
import { ExitDialog } from '../../accounts/exit/exit-dialog';
import { SessionExpiredDialog } from '../../accounts/login/session-expired-dialog';
import { AccountShell } from '../../accounts/shell/account-shell';
import { unclearCardTxs, unregisteredCardTxs } from '../../card/alerts/unregistered-card-txs';
import { cardTxInFlight } from '../../card/card-tx-in-flight';
import { unprintedDocuments } from '../../print/ledger/unprinted-documents';
import type { LocalDb } from '../../store/local-db';
import { isSignedIn, type Phase } from './phase';
import type { TillRoot } from './till-root';

/** How far the question is whether to leave the device and wipe it. The lock page shows it over itself. */
export type Exit = 'none' | 'asked' | 'open' | 'overLock';

const unrecordedCharges = (db: LocalDb) => unregisteredCardTxs(db).length + unclearCardTxs(db).length;

interface PeopleProps {
  root: TillRoot;
  phase: Phase;
  exit: Exit;
  onExit: (exit: Exit) => void;
  onWipeAsked: () => void;
}

/** The people of this device, over whatever they are doing: who is at work, who comes next, and how they leave. */
export function People({ root, phase, exit, onExit, onWipeAsked }: PeopleProps) {
  const { subscribe, get: isCardInFlight } = root.cardInFlight;
  const device = {
    engineRunning: isSignedIn(phase),
    cardBusy: useSyncExternalStore(subscribe, isCardInFlight, isCardInFlight),
    cardTxInFlight,
    unprintedDocuments,
    unrecordedCharges,
    onDismiss: () => onExit('none'),
    onForgotten: () => {
      onExit('none');
      void root.forgotten();
    },
  };
  return (
    <>
      {isSignedIn(phase) && <SessionExpiredDialog onLogin={root.nobodyLeft} />}
      {(isSignedIn(phase) || phase.name === 'offline') && (
        <AccountShell
          locationId={phase.name === 'till' ? phase.session.locationId : null}
          onActiveChanged={(userId) => void root.operatorChanged(userId)}
          onNoAccountLeft={root.nobodyLeft}
          onWipeAsked={onWipeAsked}
          exitAsked={exit === 'asked' || exit === 'open'}
          onWipeFromLockAsked={() => onExit('overLock')}
          lockExitOpen={exit === 'overLock'}
          lockExit={<ExitDialog {...device} visible={exit === 'overLock'} inline />}
        />
      )}
      <ExitDialog {...device} visible={exit === 'open'} />
    </>
  );
}

import { memo, useCallback, useMemo, useState, useSyncExternalStore } from 'react';
import { LoginScreen } from '../../accounts/login/login-screen';
import { authClient } from '../../accounts/session/auth';
import { activeAccount, listAccounts } from '../../accounts/session/linked-accounts/till-accounts';
import { exitWipes } from '../../accounts/exit/exit-rules';
import { BehindLock } from '../../accounts/lock/behind-lock';
import { useCustomerDisplayBrand } from '../../display/state/use-customer-display';
import { useLanBoot } from '../../links/lan/use-lan-boot';
import type { TillSession } from '../../store/session/till-session';
import { AfterFirstPage } from '../../ui/pages/after-first-page';
import { WorkNotifications, type Workplace } from '../../works/data/notify/work-notifications';
import { ErrorCatcher } from '../../ui/pages/error-catcher';
import { NoTillApp } from '../no-till/no-till-app';
import { SessionScreen } from '../session/screen/session-screen';
import { TillProvider } from '../../ui/navigation/till';
import { NeedsNetworkScreen } from './needs-network-screen';
import { People, type Exit } from './people';
import { isSignedIn, type Phase } from './phase';
import { Starting } from './starting';
import { TILL_DEVICES } from './till/print-services';
import { Till } from './till/till';
import { TILL_SCREENS } from './till/till-screens';
import type { TillRoot } from './till-root';

/** One window has to be gone before the next one opens. */
const EXIT_DIALOG_DELAY_MS = 350;

export function RootScreens({ root }: { root: TillRoot }) {
  const phase = useSyncExternalStore(root.subscribe, root.getPhase, root.getPhase);
  const session = phase.name === 'till' ? phase.session : null;
  useCustomerDisplayBrand(root.stack.db, isSignedIn(phase));
  const [wasTill, setWasTill] = useState(false);
  if (session && !wasTill) setWasTill(true);
  const atNoPlace = useMemo(() => ({ ...root.stack, locationId: '' }), [root.stack]);
  const [withoutTill, setWithoutTill] = useState<Workplace | null>(null);
  const [exit, setExit] = useState<Exit>('none');
  const askToWipe = useCallback(() => {
    setExit('asked');
    setTimeout(() => setExit('open'), EXIT_DIALOG_DELAY_MS);
  }, []);
  const logOut = useCallback(() => {
    const others = listAccounts().filter(({ userId }) => userId !== activeAccount()?.userId);
    if (exitWipes(others.length)) askToWipe();
    else authClient.signOut();
  }, [askToWipe]);
  return (
    <TillProvider value={atNoPlace}>
      <BehindLock>
        <PhaseScreen root={root} phase={phase} onLogout={logOut} onWorkplace={setWithoutTill} />
      </BehindLock>
      <ErrorCatcher what="notifiche">
        <WorkNotifications signedIn={isSignedIn(phase)} place={session ?? withoutTill} />
      </ErrorCatcher>
      {wasTill && (
        <AfterFirstPage>
          <ErrorCatcher what="rete locale">
            <LanBoot session={session} />
          </ErrorCatcher>
        </AfterFirstPage>
      )}
      <ErrorCatcher what="persone">
        <People root={root} phase={phase} exit={exit} onExit={setExit} onWipeAsked={askToWipe} />
      </ErrorCatcher>
    </TillProvider>
  );
}

/** It goes on while the next till is being chosen, which handhelds have to hear about. */
function LanBoot({ session }: { session: TillSession | null }) {
  useLanBoot(session);
  return null;
}

interface PhaseScreenProps {
  root: TillRoot;
  phase: Phase;
  onLogout: () => void;
  /** Told where somebody without a till works. */
  onWorkplace: (place: Workplace | null) => void;
}

const PhaseScreen = memo(function PhaseScreen({ root, phase, onLogout, onWorkplace }: PhaseScreenProps) {
  switch (phase.name) {
    case 'boot':
      return <Starting />;
    case 'login':
      return <LoginScreen initialEmail={phase.email} signIn={root.signIn} onSignedIn={root.signedIn} />;
    case 'offline':
      return <NeedsNetworkScreen onRetry={() => void root.askAccess()} onLogout={onLogout} />;
    case 'session':
      return (
        <SessionScreen
          // What was asked of the one before is no question for the next.
          key={activeAccount()?.userId}
          access={phase.access}
          autoConfirm={phase.opensByItself}
          devices={TILL_DEVICES}
          offersWork={TILL_SCREENS.Work !== undefined}
          onReady={root.openTill}
          onNoTill={root.workWithoutTill}
          onLogout={onLogout}
        />
      );
    case 'till':
      return <Till session={phase.session} round={phase.round} onExitSession={root.exitSession} />;
    case 'noTill':
      return (
        <NoTillApp
          // Whoever takes over has places and pages of their own.
          key={`${activeAccount()?.userId} ${phase.access.businessId}`}
          access={phase.access}
          initialLocationId={phase.locationId}
          fromMemory={phase.fromMemory ?? false}
          onTillUsable={root.tillBecameUsable}
          onExitSession={root.exitSession}
          onLogout={onLogout}
          onWorkplace={onWorkplace}
        />
      );
  }
});

import { useMemo } from 'react';
import { TillBarSources } from '../../../accounts/bar/bar-sources';
import { IncomingCallModal } from '../../../calls/incoming/incoming-call-modal';
import { CallProvider } from '../../../calls/link/call-provider';
import { DocumentPrompts } from '../../../hub/prompts/document-prompts';
import { PosNavigation } from '../../../shell/pos-navigation';
import { readLocationHub } from '../../../store/catalogue/readers/tills';
import type { TillSession } from '../../../store/session/till-session';
import { AfterFirstPage } from '../../../ui/pages/after-first-page';
import { ErrorCatcher } from '../../../ui/pages/error-catcher';
import { isHubOnlyTill } from '../../session/choice/hub-choice';
import { BarStatus } from '../bar-status';
import { TillProvider, useTill } from '../../../ui/navigation/till';
import { ClosedPlaces } from '../rights/closed-places';
import { SessionServices } from './session-services';
import { TILL_SCREENS, TillMenu } from './till-screens';

export interface TillProps {
  session: TillSession;
  /** The navigation starts again from its first page when it changes. */
  round: number;
  onExitSession: () => void;
}

/** The device as a till, or as a handheld that works for one. */
export function Till({ session, round, onExitSession }: TillProps) {
  const around = useTill();
  const { locationId, terminalId, handheld = false } = session;
  const till = useMemo(() => ({ ...around, locationId }), [around, locationId]);
  const onlyPrints = isHubOnlyTill({ handheld, terminalId, hub: readLocationHub(till.db, locationId) });
  return (
    <TillProvider value={till}>
      <TillBarSources />
      <CallProvider>
        <PosNavigation
          key={round}
          screens={TILL_SCREENS}
          menu={TillMenu}
          barStatus={<BarStatus />}
          startOnHub={onlyPrints && TILL_SCREENS.Hub !== undefined}
          onExitSession={onExitSession}
        />
        <ErrorCatcher what="permessi">
          <ClosedPlaces />
        </ErrorCatcher>
        <ErrorCatcher what="documenti da chiarire">
          <DocumentPrompts key={`documents ${round}`} />
        </ErrorCatcher>
        <ErrorCatcher what="chiamate">
          <IncomingCallModal />
        </ErrorCatcher>
      </CallProvider>
      <AfterFirstPage>
        <ErrorCatcher what="servizi della cassa">
          <SessionServices session={session} onExitSession={onExitSession} />
        </ErrorCatcher>
      </AfterFirstPage>
    </TillProvider>
  );
}

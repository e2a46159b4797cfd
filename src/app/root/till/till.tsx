import { TillBarSources } from '../../../accounts/bar/bar-sources';
import { IncomingCallModal } from '../../../calls/incoming/incoming-call-modal';
import { CallProvider } from '../../../calls/link/call-provider';
import { DocumentPrompts } from '../../../hub/prompts/document-prompts';
import { PosNavigation } from '../../../shell/pos-navigation';
import { readLocationHub } from '../../../store/catalogue/readers/tills';
import type { TillSession } from '../../../store/session/till-session';
import { AfterFirstPage } from '../../../ui/pages/after-first-page';
import { FieldWorkProvider } from '../../../works/data/on-device/field-work-provider';
import { isHubOnlyTill } from '../../session/choice/hub-choice';
import { BarStatus } from '../bar-status';
import { useLocalStack } from '../local-stack-context';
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
  const stack = useLocalStack();
  const { locationId, terminalId, handheld = false } = session;
  const onlyPrints = isHubOnlyTill({ handheld, terminalId, hub: readLocationHub(stack.db, locationId) });
  return (
    <>
      <TillBarSources {...stack} locationId={locationId} />
      <FieldWorkProvider {...stack}>
        <CallProvider db={stack.db}>
          <PosNavigation
            key={round}
            locationId={locationId}
            screens={TILL_SCREENS}
            menu={TillMenu}
            barStatus={<BarStatus />}
            startOnHub={onlyPrints && TILL_SCREENS.Hub !== undefined}
            onExitSession={onExitSession}
          />
          <DocumentPrompts key={`documents ${round}`} />
          <IncomingCallModal {...stack} />
        </CallProvider>
      </FieldWorkProvider>
      <AfterFirstPage>
        <SessionServices session={session} onExitSession={onExitSession} />
      </AfterFirstPage>
    </>
  );
}

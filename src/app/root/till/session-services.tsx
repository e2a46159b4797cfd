import { CardAlertDialog } from '../../../card/alerts/card-alert-dialog';
import { useCloudCardRecovery } from '../../../card/cloud/use-cloud-card-recovery';
import { useWarmCustomers } from '../../../customers/search/use-warm-customers';
import { useIssueReporting } from '../../../issues/reporting/use-issue-reporting';
import { useTroubleWatch } from '../../../issues/troubles/use-trouble-watch';
import { useIotLink } from '../../../links/iot/use-iot-link';
import { useWarmMenu } from '../../../register/screen/use-warm-menu';
import type { TillSession } from '../../../store/session/till-session';
import { useLiveOrders } from '../../../sync/live/use-live-orders';
import { useOpenOrdersPull } from '../../../sync/pull/use-open-orders-pull';
import { whenQuiet } from '../../../ui/kit/user-activity';
import { useLocalReminders } from '../../../works/data/notify/use-local-reminders';
import { useFieldWorksPull } from '../../../works/data/pull/use-field-works-pull';
import { TillDeviceDialogs } from '../../session/hub/till-device-dialogs';
import { useTill } from '../../../ui/navigation/till';
import { TILL_DEVICES, usePrintServices } from './print-services';
import { useCatchUp } from './use-catch-up';
import { useWarmScreens } from './use-warm-screens';

export interface SessionServicesProps {
  session: TillSession;
  onExitSession: () => void;
}

/** What runs behind the screens for as long as the session stands, and what it may have to ask. */
export function SessionServices({ session, onExitSession }: SessionServicesProps) {
  const { db, engine } = useTill();
  useOpenOrdersPull(db, engine, session.locationId, whenQuiet);
  useLiveOrders(db, engine, session.locationId);
  useCatchUp(session);
  usePrintServices(session);
  const iot = useIotLink(session);
  useFieldWorksPull(session.locationId);
  useLocalReminders(session.locationId);
  useIssueReporting();
  useTroubleWatch();
  useCloudCardRecovery(session);
  useWarmMenu();
  useWarmCustomers();
  useWarmScreens();
  return (
    <>
      <TillDeviceDialogs session={session} iot={iot} devices={TILL_DEVICES} onExitSession={onExitSession} />
      <CardAlertDialog />
    </>
  );
}

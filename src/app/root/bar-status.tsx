import { AccountAvatar } from '../../accounts/menu/account-avatar';
import { WaitingCall } from '../../calls/incoming/waiting-call';
import { SyncIcon } from '../../issues/sync/sync-icon';
import { AlertPill } from '../../shell/alerts/pill/alert-pill';
import { syncTill } from '../../shell/alerts/sync-till';
import { useAlertEntries } from '../../shell/alerts/use-alert-entries';
import { AfterFirstPage } from '../../ui/pages/after-first-page';
import { ErrorCatcher } from '../../ui/pages/error-catcher';
import { UpdateIcon } from '../updates/screens/update-icon';

/** What the device tells about itself, at the right end of the app bar. */
export const BarStatus = () => (
  <>
    <WaitingCall />
    <AfterFirstPage>
      <ErrorCatcher what="avvisi">
        <Alerts />
      </ErrorCatcher>
      <UpdateIcon />
      <ErrorCatcher what="sincronizzazione">
        <SyncIcon syncEverything={syncTill} />
      </ErrorCatcher>
    </AfterFirstPage>
    <ErrorCatcher what="account">
      <AccountAvatar />
    </ErrorCatcher>
  </>
);

const Alerts = () => <AlertPill entries={useAlertEntries()} />;

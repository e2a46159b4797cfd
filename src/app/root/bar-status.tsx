import { AccountAvatar } from '../../accounts/menu/account-avatar';
import { WaitingCall } from '../../calls/incoming/waiting-call';
import { SyncIcon } from '../../issues/sync/sync-icon';
import { useAlertAreas } from '../../shell/alerts/alert-areas';
import { AlertPill } from '../../shell/alerts/pill/alert-pill';
import { AfterFirstPage } from '../../ui/pages/after-first-page';
import { ErrorCatcher } from '../../ui/pages/error-catcher';
import { UpdateIcon } from '../updates/screens/update-icon';

/** What the device tells about itself, at the right end of the app bar. */
export const BarStatus = () => (
  <>
    <WaitingCall />
    <AfterFirstPage>
      <ErrorCatcher what="avvisi">
        <AlertPill />
      </ErrorCatcher>
      <UpdateIcon />
      <ErrorCatcher what="sincronizzazione">
        <SyncIcon syncEverything={useAlertAreas().syncEverything} />
      </ErrorCatcher>
    </AfterFirstPage>
    <ErrorCatcher what="account">
      <AccountAvatar />
    </ErrorCatcher>
  </>
);

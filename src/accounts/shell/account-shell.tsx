import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import type { PermissionKey } from '../../domain/permission-keys';
import { hasLocationAccess } from '../../store/permissions/account-permissions';
import { readPermissions } from '../../store/permissions/active-permissions';
import { asLocationId, type UserId } from '../../store/permissions/ids';
import { useStored } from '../../ui/use-stored';
import { AuthorizeHost } from '../authorize/authorize-host';
import { useBarSources } from '../bar/bar-sources';
import { exitWipes } from '../exit/exit-rules';
import { AccountLockScreen } from '../lock/account-lock-screen';
import { LockStays } from '../lock/lock-stays';
import { ManageAccounts } from '../manage/manage-accounts';
import { PinSetupDialog } from '../manage/pin-setup-dialog';
import { AccountMenu } from '../menu/account-menu';
import { closeAccountUi, useAccountUi } from '../menu/account-ui';
import { lockTill, removeAccount, setProtection, useTillAccounts } from '../session/linked-accounts/till-accounts';
import { AddAccount, type NewPin } from './add-account';
import { startAutoLock } from './auto-lock';

export interface AccountShellProps {
  /** Of the till session; null outside of one. */
  locationId: string | null;
  /** Somebody else is at work; the permissions on the device are theirs by now. */
  onActiveChanged: (userId: UserId) => void;
  onNoAccountLeft: () => void;
  /** The last account wants to leave, which wipes the device. */
  onWipeAsked: () => void;
  /** The app is asking whether to wipe: the lock page must not cover the question. */
  exitAsked: boolean;
  onWipeFromLockAsked: () => void;
  /** The same question as the lock page shows it, over itself. */
  lockExit: ReactNode;
  lockExitOpen: boolean;
}

/** One window has to be gone before the next one opens. */
const WINDOW_CLOSES_MS = 350;

/** Everything about the people of this till that lies over the app. Over a locked till only the way in shows. */
export const AccountShell = (props: AccountShellProps) => (
  <LockStays>
    <People {...props} />
  </LockStays>
);

function People({ locationId, exitAsked, lockExit, lockExitOpen, ...app }: AccountShellProps) {
  const ui = useAccountUi();
  const { accounts, active, locked, autoLockMinutes } = useTillAccounts();
  const context = useBarSources()?.context ?? '';
  const [newPinFor, setNewPinFor] = useState<NewPin | null>(null);
  const activeId = active?.userId ?? null;
  const isStaffed = accounts.length > 0;

  const barred = useStored(
    (db) =>
      new Set(
        accounts
          .map(({ userId }) => userId)
          .filter((userId) => locationId !== null && !hasLocationAccess(db, asLocationId(locationId), userId)),
      ),
    [accounts, locationId],
  );
  const hasAccess = (userId: UserId) => !barred.has(userId);
  const allowed = useStored((db) => (locationId === null ? [] : readPermissions(db, locationId)), [locationId]);
  const can = (permission: PermissionKey) => allowed.includes(permission);

  useActiveChange(activeId, app.onActiveChanged);
  const isOutOfPlace = activeId !== null && !locked && !hasAccess(activeId);
  useEffect(() => {
    if (isOutOfPlace) lockTill();
  }, [isOutOfPlace]);
  const leaveIfEmpty = useEffectEvent(() => app.onNoAccountLeft());
  useEffect(() => {
    if (locked && !isStaffed) leaveIfEmpty();
  }, [locked, isStaffed]);
  // Whoever has forgotten their PIN chooses a new one over the locked till, and may walk away from it too.
  const isOpen = isStaffed && (!locked || newPinFor !== null);
  const lockUp = useEffectEvent(() => {
    setNewPinFor(null);
    // A sign-in that was left half typed would stay in front, with its password.
    closeAccountUi();
    lockTill();
  });
  useEffect(() => {
    if (autoLockMinutes !== null && isOpen) return startAutoLock(autoLockMinutes, () => lockUp());
  }, [autoLockMinutes, isOpen]);

  const signOutActive = () => {
    if (activeId === null) return;
    if (exitWipes(accounts.length - 1)) app.onWipeAsked();
    else removeAccount(activeId);
  };
  const afterNewPin = ({ goOn }: NewPin) => {
    setNewPinFor(null);
    goOn();
  };

  const isSwitching = ui.kind === 'switch' && !locked;
  const isLocked = locked && isStaffed && ui.kind !== 'login';
  return (
    <>
      <AccountMenu
        visible={ui.kind === 'menu'}
        onDismiss={closeAccountUi}
        canRemoveAll={can('tillAccount.remove')}
        hasTill={locationId !== null}
        onSignOutActive={signOutActive}
        onSignOutAll={app.onWipeAsked}
      />
      <ManageAccounts
        visible={ui.kind === 'manage' && !locked}
        onDismiss={closeAccountUi}
        can={can}
        onActiveRemoved={closeAccountUi}
        onLastRemoveAsked={() => {
          closeAccountUi();
          setTimeout(app.onWipeAsked, WINDOW_CLOSES_MS);
        }}
      />
      <AuthorizeHost locationId={locationId} waits={newPinFor !== null} />
      <AccountLockScreen
        mode={isSwitching ? 'switch' : 'lock'}
        visible={!exitAsked && (lockExitOpen || isLocked || isSwitching)}
        context={context}
        onDismiss={closeAccountUi}
        hasAccess={hasAccess}
        hasTill={locationId !== null}
        onExitAll={app.onWipeFromLockAsked}
        exitConfirm={lockExit}
      />
      {ui.kind === 'login' && <AddAccount locationId={locationId} purpose={ui} onNewPin={setNewPinFor} />}
      {newPinFor && (
        <PinSetupDialog
          visible
          name={newPinFor.account.displayName}
          onDone={(pin) => {
            setProtection(newPinFor.account.userId, 'pin', pin);
            afterNewPin(newPinFor);
          }}
          onDismiss={() => afterNewPin(newPinFor)}
        />
      )}
    </>
  );
}

/** Tells of every account that takes over while the shell stands, before anything is drawn for it. */
function useActiveChange(activeId: UserId | null, onChange: (userId: UserId) => void): void {
  const seen = useRef(activeId);
  const changed = useEffectEvent(onChange);
  useLayoutEffect(() => {
    if (activeId === seen.current) return;
    seen.current = activeId;
    if (activeId !== null) changed(activeId);
  }, [activeId]);
}

// A till with nothing on it but its people: the account pages as they meet, with the real accounts, keys and database.
import { registerRootComponent } from 'expo';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { BarSourcesBinding, useBarSources } from '../../../src/accounts/bar/bar-sources';
import { ExitDialog } from '../../../src/accounts/exit/exit-dialog';
import { exitWipes } from '../../../src/accounts/exit/exit-rules';
import { AccountLockScreen } from '../../../src/accounts/lock/account-lock-screen';
import { LoginScreen } from '../../../src/accounts/login/login-screen';
import { SessionExpiredDialog } from '../../../src/accounts/login/session-expired-dialog';
import { AccountAvatar } from '../../../src/accounts/menu/account-avatar';
import { AccountMenu } from '../../../src/accounts/menu/account-menu';
import { closeAccountUi, useAccountUi } from '../../../src/accounts/menu/account-ui';
import { hydrateAuth } from '../../../src/accounts/session/auth';
import * as accounts from '../../../src/accounts/session/linked-accounts/till-accounts';
import * as notifications from '../../../src/platform/notifications/notifications';
import { prepareSqlite } from '../../../src/platform/sqlite/index';
import { openTillDb } from '../../../src/store/db/open-till';
import type { LocalDb } from '../../../src/store/local-db';
import { hasLocationAccess } from '../../../src/store/permissions/account-permissions';
import { asLocationId } from '../../../src/store/permissions/ids';
import { PosModal } from '../../../src/ui/kit/surfaces/pos-modal';
import { TouchRoot } from '../../../src/ui/kit/surfaces/touch-root';
import { loadIconFont } from '../../../src/ui/kit/text/icon-font';
import { PosText } from '../../../src/ui/kit/text/pos-text';
import type { SyncEngine } from '../../../src/sync/engine/sync-engine';
import { TillProvider } from '../../../src/ui/navigation/till';

const LOCATION = asLocationId('porto');

/**
 * Nothing syncs on this page. The object is later cast to a whole SyncEngine, so a component that
 * calls anything but start or stop would fail at run time, not at compile time.
 */
const engine: Partial<SyncEngine> = { start() {}, stop() {} };
/**
 * The tests read and change this one object through globalThis. It is no React state: setting
 * cardInFlight or unrecordedCharges draws nothing again, and whoever needs the current value has
 * to read it when asked. db stays null until Page has opened the database.
 */
const host = { accounts, notifications, db: null as LocalDb | null, cardInFlight: false, unrecordedCharges: 0 };
export type Host = typeof host;
Object.assign(globalThis, { host });

/**
 * Without an active account there is only the login form. Otherwise the bar lies at the bottom and
 * the menu, lock screen, login and exit dialog open over it, steered by the account store, the
 * account UI state and the local exit state. The hooks stay above the early return because React
 * needs them in the same order on every render.
 */
function Till({ db }: { db: LocalDb }) {
  const ui = useAccountUi();
  const { accounts: linked, active, locked } = accounts.useTillAccounts();
  const bar = useBarSources();
  // 'asked' opens the exit dialog over the page, 'fromLock' opens it inside the lock screen; the
  // two never show together.
  const [exit, setExit] = useState<'none' | 'asked' | 'fromLock'>('none');
  const [loginEmail, setLoginEmail] = useState('');

  // A changed email changes the key, so the form is mounted anew and starts from that address
  // instead of keeping what was typed before.
  if (!active) return <LoginScreen key={loginEmail} initialEmail={loginEmail} onSignedIn={() => setLoginEmail('')} />;

  const exitDialog = {
    engineRunning: false,
    cardBusy: false,
    // These are functions so that the dialog can read host at the moment of confirming. A plain
    // value would be as old as the last render and miss a charge made since.
    cardTxInFlight: () => host.cardInFlight,
    unprintedDocuments: () => 0,
    unrecordedCharges: () => host.unrecordedCharges,
    onDismiss: () => setExit('none'),
    onForgotten: () => setExit('none'),
  };
  // A locked till shows the lock screen unless the login is open; an unlocked one shows it only to
  // switch accounts. On signing out, exitWipes gets the number of accounts that would stay, 1 when
  // two are linked, and decides between the exit dialog and plain removal.
  return (
    <View style={styles.till}>
      <BarSourcesBinding context="Cassa 1 · Porto Antico" />
      <View style={styles.bar}>
        <PosText>{active.displayName} al lavoro</PosText>
        <AccountAvatar />
      </View>
      <AccountMenu
        visible={ui.kind === 'menu'}
        onDismiss={closeAccountUi}
        canRemoveAll
        hasTill
        onSignOutActive={() =>
          exitWipes(linked.length - 1) ? setExit('asked') : accounts.removeAccount(active.userId)
        }
        onSignOutAll={() => setExit('asked')}
      />
      <AccountLockScreen
        mode={locked ? 'lock' : 'switch'}
        visible={(locked && ui.kind !== 'login') || ui.kind === 'switch'}
        context={bar?.context ?? ''}
        onDismiss={closeAccountUi}
        hasAccess={(userId) => hasLocationAccess(db, LOCATION, userId)}
        onExitAll={() => setExit('fromLock')}
        hasTill
        exitConfirm={<ExitDialog {...exitDialog} inline visible={exit === 'fromLock'} />}
      />
      <PosModal visible={ui.kind === 'login'} animationType="none">
        {ui.kind === 'login' && (
          <LoginScreen
            initialEmail={ui.email}
            signIn={async (email, password) => {
              // signInAccount only links the account; this call puts it to work. A refused sign-in
              // throws first and leaves the active account as it was.
              accounts.setActiveAccount((await accounts.signInAccount(email, password)).userId);
            }}
            onSignedIn={closeAccountUi}
            onCancel={closeAccountUi}
          />
        )}
      </PosModal>
      <ExitDialog {...exitDialog} visible={exit === 'asked'} />
      <SessionExpiredDialog onLogin={setLoginEmail} />
    </View>
  );
}

function Page() {
  const [db, setDb] = useState<LocalDb | null>(null);
  useEffect(() => {
    // The database is opened only once SQLite, the stored accounts and the icon font are all
    // ready. host.db is set together with the state, so it is there before Till is first drawn; if
    // one step fails, the page stays empty.
    void Promise.all([prepareSqlite(), hydrateAuth(), loadIconFont()]).then(() => setDb((host.db = openTillDb())));
  }, []);
  return (
    <SafeAreaProvider>
      <TouchRoot>
        {db && (
          <TillProvider value={{ db, engine: engine as SyncEngine, locationId: LOCATION }}>
            <Till db={db} />
          </TillProvider>
        )}
      </TouchRoot>
    </SafeAreaProvider>
  );
}

const styles = StyleSheet.create({
  till: { flex: 1 },
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    height: 60,
    paddingHorizontal: 8,
  },
});

registerRootComponent(Page);

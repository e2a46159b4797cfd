import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import type { PermissionKey } from '../../domain/permission-keys';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useIsPhone } from '../../ui/kit/screen-class';
import { ACCOUNT_DETAIL_AVATAR_DP } from '../../ui/kit/sizes';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, shape, spacing, stroke } from '../../ui/kit/theme';
import { SegmentedTabs } from '../../ui/pages/segmented-tabs';
import { exitWipes } from '../exit/exit-rules';
import { accountMeta } from '../menu/account-labels';
import { Person } from '../menu/person';
import type { Protection } from '../session/linked-accounts/account-record';
import type { TillAccount } from '../session/linked-accounts/account-store';
import {
  hasJustSignedIn,
  removeAccount,
  setProtection,
  useTillAccounts,
} from '../session/linked-accounts/till-accounts';
import { linkedSince } from './linked-since';
import { OwnIdentityDialog } from './own-identity-dialog';
import { PinSetupDialog } from './pin-setup-dialog';

const PROTECTIONS: { id: Protection; label: string }[] = [
  { id: 'none', label: 'Nessuna' },
  { id: 'pin', label: 'PIN' },
  { id: 'password', label: 'Password' },
];

/** The question that stands before a change. */
type Question = { ask: 'newPin' } | { ask: 'removal' } | { ask: 'whoAsks'; wanted: Protection };

export interface AccountDetailProps {
  account: TillAccount;
  /** What the account at work may do at the till's location. */
  can: (permission: PermissionKey) => boolean;
  /** The account has left the till. */
  onGone: () => void;
  /** Whoever is at work has lost their PIN, and the till is locked. */
  onLockedOut: () => void;
  onLastRemoveAsked: () => void;
}

/** One account of the till: how it is protected, and the way out. Give it a key: a question is about one person. */
export function AccountDetail({ account, can, onGone, onLockedOut, onLastRemoveAsked }: AccountDetailProps) {
  const { userId, displayName, roleName, protection, addedAt } = account;
  const isPhone = useIsPhone();
  const { accounts, active } = useTillAccounts();
  const [question, setQuestion] = useState<Question | null>(null);
  const isSelf = userId === active?.userId;
  const mayChange = can(isSelf ? 'tillAccount.self' : 'tillAccount.write');
  const mayRemove = can(isSelf ? 'tillAccount.self' : 'tillAccount.remove');
  const close = () => setQuestion(null);

  const protect = (wanted: Protection) => {
    if (wanted === 'pin') return setQuestion({ ask: 'newPin' });
    setProtection(userId, wanted);
    close();
  };
  /** Whoever protects themselves for the first time takes nothing away from anybody. */
  const isFirstOwn = isSelf && protection === 'none';
  const change = (wanted: Protection) =>
    active && !isFirstOwn && !hasJustSignedIn(active.userId)
      ? setQuestion({ ask: 'whoAsks', wanted })
      : protect(wanted);
  const remove = () => {
    close();
    if (isSelf && exitWipes(accounts.length - 1)) return onLastRemoveAsked();
    removeAccount(userId);
    onGone();
  };

  const note = !(mayChange && mayRemove) && (
    <PosText variant="caption" tone="muted" style={isPhone ? styles.centred : styles.note}>
      Solo l'admin può cambiare o rimuovere l'account di un altro.
    </PosText>
  );
  const removal = mayRemove && (
    <PosButton
      label="Rimuovi da questa cassa"
      variant="outlined"
      color="error"
      onPress={() => setQuestion({ ask: 'removal' })}
    />
  );
  return (
    <View style={styles.pane}>
      <ScrollView contentContainerStyle={styles.body}>
        <View style={styles.head}>
          <Person
            name={displayName}
            meta={accountMeta(roleName, `${isPhone ? 'dal' : 'collegato dal'} ${linkedSince(addedAt)}`)}
            avatarSize={ACCOUNT_DETAIL_AVATAR_DP}
            nameSize={fontSize.title}
          />
        </View>
        <PosText weight="medium">Protezione</PosText>
        <SegmentedTabs
          tabs={PROTECTIONS}
          value={protection}
          fill={isPhone}
          onChange={(wanted) => {
            if (mayChange && wanted !== protection) change(wanted as Protection);
          }}
        />
        {protection === 'none' && (
          <View style={styles.warning}>
            <PosIcon name="triangle-alert" tone="warning" size="title" />
            <PosText variant="caption" tone="warning" style={styles.warningText}>
              Senza protezione chiunque tocchi questo account sulla cassa può usarlo, anche per autorizzare gesti che
              richiedono i suoi permessi.
            </PosText>
          </View>
        )}
        {protection === 'pin' && mayChange && (
          <PosButton
            label="Cambia PIN"
            variant="outlined"
            color="neutral"
            onPress={() => change('pin')}
            style={!isPhone && styles.atStart}
          />
        )}
      </ScrollView>
      {(note || removal) && (
        <View style={isPhone ? styles.phoneFooter : styles.footer}>
          {isPhone && note}
          {removal}
          {!isPhone && note}
        </View>
      )}
      {question?.ask === 'whoAsks' && active && (
        <OwnIdentityDialog
          account={active}
          onRight={() => protect(question.wanted)}
          onPasswordRequired={onLockedOut}
          onDismiss={close}
        />
      )}
      <PinSetupDialog
        visible={question?.ask === 'newPin'}
        name={displayName}
        onDone={(pin) => {
          setProtection(userId, 'pin', pin);
          close();
        }}
        onDismiss={close}
      />
      <PosDialog
        visible={question?.ask === 'removal'}
        icon={{ name: 'user-minus', tone: 'danger' }}
        title={`Rimuovere ${displayName} da questa cassa?`}
        text="Per usarlo di nuovo su questa cassa serve rifare l'accesso con email e password."
        onDismiss={close}
        actions={<PosButton label="Rimuovi" color="error" onPress={remove} />}
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={close} />}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  pane: { flex: 1 },
  body: { gap: spacing.md, padding: spacing.lg },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, marginBottom: spacing.sm },
  warningText: { flex: 1 },
  warning: {
    flexDirection: 'row',
    gap: 12,
    padding: 12,
    borderRadius: shape.tile,
    backgroundColor: colors.warningSoft,
  },
  atStart: { alignSelf: 'flex-start' },
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    padding: spacing.md,
    paddingHorizontal: spacing.lg,
    borderTopWidth: stroke.thin,
    borderTopColor: colors.hairline,
  },
  phoneFooter: { gap: spacing.md, padding: spacing.md },
  note: { flex: 1, textAlign: 'right' },
  centred: { textAlign: 'center' },
});

import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { useIsLow, useIsPhone } from '../../ui/kit/screen-class';
import { LOCK_AVATAR_DP, PIN_PAD_WIDTH_DP } from '../../ui/kit/sizes';
import { PosText } from '../../ui/kit/text/pos-text';
import { fontSize, line, spacing } from '../../ui/kit/theme';
import { PasswordCheck } from '../credentials/password-check';
import { PinCheck } from '../credentials/pin-check';
import { openAccountUi } from '../menu/account-ui';
import { InitialsAvatar } from '../menu/initials-avatar';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { setActiveAccount, useTillAccounts } from '../session/linked-accounts/till-accounts';
import { wayIn, type WayIn } from './lock-rules';

interface AccountEntryProps {
  account: TillAccount;
  onEntered: () => void;
}

/** Lets one account in. Give it a key: what was typed for one person must never count for another. */
export function AccountEntry({ account, onEntered }: AccountEntryProps) {
  const isPhone = useIsPhone();
  const isLow = useIsLow();
  const { by, prompt } = wayIn(account);
  const { isEntryLost } = useTillAccounts();
  const enter = () => {
    setActiveAccount(account.userId);
    onEntered();
  };
  const who = (
    <>
      {!isPhone && !isLow && <InitialsAvatar name={account.displayName} size={LOCK_AVATAR_DP} />}
      <View style={styles.texts}>
        <PosText weight="medium" numberOfLines={1} style={styles.name}>
          {account.displayName}
        </PosText>
        {isEntryLost ? (
          <PosText accessibilityRole="alert" tone="danger" weight="medium" style={styles.prompt}>
            Accesso non salvato: la memoria è piena? Riprova.
          </PosText>
        ) : (
          <PosText tone="muted" style={styles.prompt}>
            {prompt}
          </PosText>
        )}
      </View>
    </>
  );
  if (by === 'tap') {
    // Among many people the one in the list may be out of sight.
    return (
      <PosPressable
        accessibilityRole="button"
        accessibilityLabel={account.displayName}
        onPress={enter}
        style={styles.entry}
      >
        {who}
      </PosPressable>
    );
  }
  return (
    <View style={styles.entry}>
      {who}
      {WAYS[by](account, enter)}
    </View>
  );
}

const WAYS: Record<Exclude<WayIn['by'], 'tap'>, (account: TillAccount, enter: () => void) => React.ReactNode> = {
  pin: (account, enter) => (
    <PinCheck account={account} onRight={enter}>
      <PosButton
        label="PIN dimenticato?"
        variant="text"
        onPress={() => openAccountUi({ kind: 'login', email: account.email, newPin: true })}
      />
    </PinCheck>
  ),
  password: (account, enter) => (
    <View style={styles.password}>
      <PasswordCheck account={account} label="Sblocca" onRight={enter} />
    </View>
  ),
  signIn: ({ email }) => (
    <PosButton label="Accedi" onPress={() => openAccountUi({ kind: 'login', email, newPin: false })} />
  ),
};

const styles = StyleSheet.create({
  entry: { alignItems: 'center', gap: spacing.sm, width: '100%' },
  texts: { alignItems: 'center', gap: spacing.xs, maxWidth: '100%' },
  name: { fontSize: fontSize.lockTitle, lineHeight: line(fontSize.lockTitle) },
  prompt: { textAlign: 'center' },
  password: { width: '100%', maxWidth: PIN_PAD_WIDTH_DP },
});

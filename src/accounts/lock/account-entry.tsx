import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { useIsPhone } from '../../ui/kit/screen-class';
import { AUTH_FIELD_HEIGHT_DP, LOCK_AVATAR_DP, PIN_PAD_WIDTH_DP } from '../../ui/kit/sizes';
import { PosText } from '../../ui/kit/text/pos-text';
import { fontSize, line, shape, spacing } from '../../ui/kit/theme';
import { SubmitButton } from '../login/submit-button';
import { openAccountUi } from '../menu/account-ui';
import { InitialsAvatar } from '../menu/initials-avatar';
import { MAX_PIN_ATTEMPTS, type TillAccount } from '../session/linked-accounts/account-store';
import { setActiveAccount, verifyPassword, verifyPin } from '../session/linked-accounts/till-accounts';
import { useOneAtATime } from '../use-one-at-a-time';
import { wayIn, type WayIn } from './lock-rules';
import { PinDots, PinPad } from './pin-pad';
import { usePinEntry } from './use-pin-entry';

/** An account record from before PINs had a length: the shortest PIN there is. */
const PIN_LENGTH_UNKNOWN = 4;

interface WayProps {
  account: TillAccount;
  onEnter: () => void;
  onMessage: (message: string | null) => void;
}

/** Lets one account in. Give it a key: what was typed for one person must never count for another. */
export function AccountEntry({ account, onEntered }: { account: TillAccount; onEntered: () => void }) {
  const isPhone = useIsPhone();
  const [message, setMessage] = useState<string | null>(null);
  const { by, prompt } = wayIn(account);
  const Way = WAYS[by];
  const enter = () => {
    setActiveAccount(account.userId);
    onEntered();
  };
  return (
    <View style={[styles.entry, isPhone && styles.phoneEntry]}>
      {!isPhone && <InitialsAvatar name={account.displayName} size={LOCK_AVATAR_DP} />}
      <View style={styles.texts}>
        <PosText weight="medium" numberOfLines={1} style={styles.name}>
          {account.displayName}
        </PosText>
        <PosText tone="muted" style={styles.centred}>
          {prompt}
        </PosText>
        {/* Its line is always there: keys that move when a PIN was wrong make the next one wrong too. */}
        <PosText accessibilityRole="alert" tone="danger" weight="medium" style={[styles.centred, styles.message]}>
          {message}
        </PosText>
      </View>
      {Way && <Way account={account} onEnter={enter} onMessage={setMessage} />}
    </View>
  );
}

function ByPin({ account: { userId, email, pinLength, failedPins }, onEnter, onMessage }: WayProps) {
  const isPhone = useIsPhone();
  const length = pinLength ?? PIN_LENGTH_UNKNOWN;
  const { filled, onKey } = usePinEntry(length, (pin) => {
    const answer = verifyPin(userId, pin);
    if (answer === 'ok') onEnter();
    if (answer === 'wrong') onMessage(wrongPin(MAX_PIN_ATTEMPTS - failedPins - 1));
  });
  return (
    <>
      <PinDots length={length} filled={filled} />
      <PinPad
        stretch={isPhone}
        onKey={(key) => {
          if (key !== 'backspace') onMessage(null);
          onKey(key);
        }}
      />
      <PosButton
        label="PIN dimenticato?"
        variant="text"
        onPress={() => openAccountUi({ kind: 'login', email, newPin: true })}
      />
    </>
  );
}

const wrongPin = (left: number) =>
  left === 1 ? 'PIN sbagliato. Ancora un tentativo.' : `PIN sbagliato. Ancora ${left} tentativi.`;

const REFUSALS = {
  wrong: 'Password sbagliata.',
  unavailable: 'Serve la rete per controllare la password.',
} as const;

function ByPassword({ account: { userId }, onEnter, onMessage }: WayProps) {
  const [password, setPassword] = useState('');
  const [busy, run] = useOneAtATime();
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    return () => void (isShown.current = false);
  }, []);

  const check = () => {
    if (password === '') return;
    void run(async () => {
      onMessage(null);
      const answer = await verifyPassword(userId, password);
      // By now the page may be closed, or ask for somebody else: a late answer hands the till to nobody.
      if (!isShown.current) return;
      setPassword('');
      if (answer === 'ok') onEnter();
      else onMessage(REFUSALS[answer]);
    });
  };

  return (
    <View style={styles.password}>
      <PosTextInput
        accessibilityLabel="Password"
        autoCapitalize="none"
        autoComplete="current-password"
        autoCorrect={false}
        secureTextEntry
        returnKeyType="go"
        value={password}
        onChangeText={setPassword}
        onSubmitEditing={check}
        style={styles.field}
      />
      <SubmitButton label="Sblocca" busy={busy} onPress={check} />
    </View>
  );
}

function BySignIn({ account: { email } }: WayProps) {
  return <PosButton label="Accedi" onPress={() => openAccountUi({ kind: 'login', email, newPin: false })} />;
}

const WAYS: Record<WayIn['by'], ((props: WayProps) => React.ReactNode) | null> = {
  pin: ByPin,
  password: ByPassword,
  signIn: BySignIn,
  tap: null,
};

const styles = StyleSheet.create({
  entry: { alignItems: 'center', gap: spacing.md, width: '100%' },
  phoneEntry: { gap: 12 },
  texts: { alignItems: 'center', gap: spacing.xs, maxWidth: '100%' },
  name: { fontSize: fontSize.lockTitle, lineHeight: line(fontSize.lockTitle) },
  centred: { textAlign: 'center' },
  message: { minHeight: line(fontSize.body) },
  password: { width: '100%', maxWidth: PIN_PAD_WIDTH_DP, gap: spacing.md },
  field: { height: AUTH_FIELD_HEIGHT_DP, borderRadius: shape.field },
});

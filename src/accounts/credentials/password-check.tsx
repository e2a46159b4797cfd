import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { AUTH_FIELD_HEIGHT_DP } from '../../ui/kit/sizes';
import { shape, spacing } from '../../ui/kit/theme';
import { SubmitButton } from '../login/submit-button';
import { verifyPassword } from '../session/linked-accounts/till-accounts';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { Refusal } from './refusal';

const REFUSALS = {
  wrong: 'Password sbagliata.',
  unavailable: 'Serve la rete per controllare la password.',
} as const;

interface PasswordCheckProps {
  userId: string;
  /** What the button calls the thing that the password is for. */
  label: string;
  onRight: () => void;
}

/** Asks the cloud whether the password is that of the account. */
export function PasswordCheck({ userId, label, onRight }: PasswordCheckProps) {
  const [password, setPassword] = useState('');
  const [refusal, setRefusal] = useState<string | null>(null);
  const [busy, run] = useOneAtATime();
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    return () => void (isShown.current = false);
  }, []);

  const check = () => {
    if (password === '') return;
    void run(async () => {
      setRefusal(null);
      const answer = await verifyPassword(userId, password);
      // By now the question may be withdrawn, or be put to somebody else: a late answer lets nobody in.
      if (!isShown.current) return;
      setPassword('');
      if (answer === 'ok') onRight();
      else setRefusal(REFUSALS[answer]);
    });
  };

  return (
    <View style={styles.check}>
      <Refusal reason={refusal} />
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
      <SubmitButton label={label} busy={busy} onPress={check} />
    </View>
  );
}

const styles = StyleSheet.create({
  check: { gap: spacing.md },
  field: { height: AUTH_FIELD_HEIGHT_DP, borderRadius: shape.field },
});

import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { AUTH_FIELD_HEIGHT_DP } from '../../ui/kit/sizes';
import { shape, spacing } from '../../ui/kit/theme';
import { SubmitButton } from '../login/submit-button';
import { Refusal } from './refusal';
import { usePasswordAutofill } from './use-password-autofill';

interface PasswordFormProps {
  /** What the button calls the thing that the password is for. */
  label: string;
  busy: boolean;
  /** Why the last one wasn't taken. */
  refusal: string | null;
  onSubmit: (password: string) => void;
}

export function PasswordForm({ label, busy, refusal, onSubmit }: PasswordFormProps) {
  const [password, setPassword] = useState('');
  const submit = () => {
    if (busy || password === '') return;
    setPassword('');
    onSubmit(password);
  };
  return (
    <View style={styles.form}>
      <Refusal reason={refusal} />
      <PosTextInput
        accessibilityLabel="Password"
        autoCapitalize="none"
        {...usePasswordAutofill()}
        autoCorrect={false}
        secureTextEntry
        returnKeyType="go"
        value={password}
        onChangeText={setPassword}
        onSubmitEditing={submit}
        style={styles.field}
      />
      <SubmitButton label={label} busy={busy} onPress={submit} />
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: spacing.md },
  field: { height: AUTH_FIELD_HEIGHT_DP, borderRadius: shape.field },
});

import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { installedVersionName } from '../../api/device-info';
import { joined } from '../../domain/joined';
import { KeyboardRoom, KeyboardScroll } from '../../platform/keyboard';
import { openLink } from '../../platform/open-link';
import { PosButton, type PosButtonProps } from '../../ui/kit/controls/pos-button';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { PosTextInput, type PosTextInputProps } from '../../ui/kit/controls/pos-text-input';
import { Field } from '../../ui/kit/forms/field';
import { Stack } from '../../ui/kit/layout/stack';
import { useIsLow, useIsWide } from '../../ui/kit/screen-class';
import { AUTH_FIELD_HEIGHT_DP, AUTH_FORM_WIDTH_DP, MIN_TARGET_DP } from '../../ui/kit/sizes';
import { Screen } from '../../ui/kit/surfaces/screen';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, line, shape, spacing, stroke } from '../../ui/kit/theme';
import { authClient } from '../session/auth';
import { environmentName, forgotPasswordUrl } from '../session/env';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { AuthBrandPanel, BrandRow } from './brand-panel';
import { usePasswordAutofill } from '../credentials/use-password-autofill';
import { LOGIN_FIELDS_MISSING, loginErrorMessage } from './login-error-message';
import { SubmitButton } from './submit-button';

const GUEST_NOTE =
  'La tua password autorizza il gesto e protegge il tuo account su questa cassa. Con un PIN autorizzi anche senza rete.';

export interface LoginScreenProps {
  onSignedIn: () => void;
  /** What signing in means here: by default the account becomes the one at work. */
  signIn?: (email: string, password: string, choosesPin: boolean) => Promise<void>;
  initialEmail?: string;
  /** Without it there is no way back. */
  onCancel?: () => void;
  /** Whoever signs in has come to approve something, and leaves the till to somebody else. */
  guest?: boolean;
}

export function LoginScreen({
  onSignedIn,
  signIn = authClient.signIn,
  initialEmail = '',
  onCancel,
  guest = false,
}: LoginScreenProps) {
  const isWide = useIsWide();
  const isLow = useIsLow();
  const [email, setEmail] = useState(initialEmail);
  const [password, setPassword] = useState('');
  const [error, setError] = useState<string | null>(null);
  const [busy, run] = useOneAtATime();

  const submit = (choosesPin = false) =>
    run(async () => {
      setError(null);
      if (email.trim() === '' || password === '') return setError(LOGIN_FIELDS_MISSING);
      try {
        await signIn(email.trim(), password, choosesPin);
        onSignedIn();
      } catch (failure) {
        setError(loginErrorMessage(failure));
      }
    });

  return (
    <Screen style={styles.page}>
      {isWide && (
        <AuthBrandPanel
          headline="Cassa"
          text="Sala, banco, asporto e scontrini. Funziona anche quando la rete cade."
          footer={<Version />}
        />
      )}
      <KeyboardRoom clearance={0}>
        <KeyboardScroll
          follow
          clearance={spacing.lg}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={[styles.side, isLow && styles.lowSide]}
        >
          <View style={[styles.form, isLow && styles.lowForm]}>
            {!isWide && !isLow && <BrandRow onLight />}
            <View>
              <PosText accessibilityRole="header" weight="bold" style={styles.title}>
                Accedi
              </PosText>
              <PosText tone="muted">Usa le credenziali del pannello Brimel.</PosText>
            </View>
            <TextField
              label="Email"
              value={email}
              onChangeText={setEmail}
              keyboardType="email-address"
              autoComplete="email"
            />
            <View>
              <PasswordField value={password} onChangeText={setPassword} onSubmitEditing={() => submit()} />
              <PosButton
                label="Password dimenticata?"
                variant="text"
                onPress={openForgotPassword}
                style={styles.forgot}
              />
            </View>
            {guest && <PosText>{GUEST_NOTE}</PosText>}
            {error !== null && <ErrorBox text={error} />}
            <Stack>
              <SubmitButton label="Accedi" busy={busy} onPress={() => submit()} />
              {guest && <OtherButton label="Accedi e scegli un PIN" busy={busy} onPress={() => submit(true)} />}
              {onCancel && <OtherButton label="Annulla" color="neutral" busy={busy} onPress={onCancel} />}
            </Stack>
          </View>
        </KeyboardScroll>
      </KeyboardRoom>
    </Screen>
  );
}

/** While a password is checked its place stays empty, or the form would jump. */
const OtherButton = ({ busy, ...button }: Pick<PosButtonProps, 'label' | 'color' | 'onPress'> & { busy: boolean }) =>
  busy ? <View style={styles.button} /> : <PosButton {...button} variant="outlined" style={styles.button} />;

const openForgotPassword = () => void openLink(forgotPasswordUrl()).catch(() => {});

function Version() {
  const [version] = useState(installedVersionName);
  if (version === '') return null;
  return (
    <PosText variant="caption" tone="inkMuted">
      {joined(' · ', `Versione ${version}`, environmentName())}
    </PosText>
  );
}

function TextField({ label, style, ...input }: PosTextInputProps & { label: string }) {
  const [focused, setFocused] = useState(false);
  return (
    <Field label={label} weight="medium">
      <PosTextInput
        accessibilityLabel={label}
        autoCapitalize="none"
        autoCorrect={false}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        {...input}
        style={[styles.input, focused && styles.focused, style]}
      />
    </Field>
  );
}

function PasswordField(input: PosTextInputProps) {
  const [shown, setShown] = useState(false);
  return (
    <View>
      <TextField
        label="Password"
        {...usePasswordAutofill()}
        secureTextEntry={!shown}
        returnKeyType="go"
        {...input}
        style={styles.besideEye}
      />
      <PosIconButton
        icon={shown ? 'eye-off' : 'eye'}
        label={shown ? 'Nascondi la password' : 'Mostra la password'}
        onPress={() => setShown(!shown)}
        style={styles.eye}
      />
    </View>
  );
}

const ErrorBox = ({ text }: { text: string }) => (
  <View role="alert" style={styles.error}>
    <PosIcon name="circle-alert" tone="danger" size="title" />
    <PosText tone="danger" style={styles.errorText}>
      {text}
    </PosText>
  </View>
);

const EYE_MARGIN_DP = (AUTH_FIELD_HEIGHT_DP - MIN_TARGET_DP) / 2;

const styles = StyleSheet.create({
  page: { flexDirection: 'row' },
  side: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: spacing.lg },
  lowSide: { padding: spacing.sm },
  form: { width: '100%', maxWidth: AUTH_FORM_WIDTH_DP, gap: spacing.lg },
  lowForm: { gap: spacing.sm },
  title: { fontSize: fontSize.heading, lineHeight: line(fontSize.heading) },
  input: { height: AUTH_FIELD_HEIGHT_DP, borderRadius: shape.field, borderColor: colors.fieldBorder },
  // The border grows inwards: the text stays where it is.
  focused: { borderWidth: stroke.thick, borderColor: colors.ink, paddingHorizontal: spacing.md - stroke.thin },
  besideEye: { paddingRight: AUTH_FIELD_HEIGHT_DP },
  eye: { position: 'absolute', right: EYE_MARGIN_DP, bottom: EYE_MARGIN_DP },
  // Its letters stand below those of the fields.
  forgot: { alignSelf: 'flex-start', marginLeft: -spacing.md },
  error: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: spacing.md,
    borderRadius: shape.field,
    backgroundColor: colors.alertWash,
  },
  errorText: { flex: 1 },
  button: { height: AUTH_FIELD_HEIGHT_DP },
});

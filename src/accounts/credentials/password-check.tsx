import { useState, useSyncExternalStore } from 'react';
import { isCloudUp, watchCloudLine } from '../../api/cloud-line';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useIsShown } from '../../ui/use-is-shown';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { pinRestMs, verifyPassword } from '../session/linked-accounts/till-accounts';
import { PasswordForm } from './password-form';
import { PinCheck } from './pin-check';

const REFUSALS = {
  wrong: 'Password sbagliata.',
  unavailable: 'Serve la rete per controllare la password.',
} as const;

function pinRestText(restMs: number): string {
  const minutes = Math.ceil(restMs / 60_000);
  return `Riprova il PIN fra ${minutes === 1 ? 'un minuto' : `${minutes} minuti`}.`;
}

interface PasswordCheckProps {
  account: TillAccount;
  /** What the button calls the thing that the password is for. */
  label: string;
  onRight: () => void;
}

/**
 * Asks the cloud whether the password is that of the account. Where nobody can tell, whoever has mistyped their PIN too often
 * may try it again after a while: they are needed at the tables.
 */
export function PasswordCheck({ account, label, onRight }: PasswordCheckProps) {
  const { userId, passwordForced, pinLength } = account;
  const [refusal, setRefusal] = useState<string | null>(null);
  const [isByPin, setIsByPin] = useState(false);
  const [wasUnavailable, setWasUnavailable] = useState(false);
  const [busy, run] = useOneAtATime();
  const isShown = useIsShown();
  const isOffline = useSyncExternalStore(watchCloudLine, isCloudUp, isCloudUp) === false;

  const check = (password: string) =>
    void run(async () => {
      setRefusal(null);
      const answer = await verifyPassword(userId, password);
      // By now the question may be withdrawn, or be put to somebody else: a late answer lets nobody in.
      if (!isShown.current) return;
      setWasUnavailable(answer === 'unavailable');
      if (answer === 'ok') onRight();
      else setRefusal(REFUSALS[answer]);
    });
  const askPin = () => {
    const restMs = pinRestMs(userId);
    setRefusal(restMs > 0 ? pinRestText(restMs) : null);
    setIsByPin(restMs === 0);
  };

  if (isByPin) return <PinCheck account={account} onRight={onRight} onPasswordRequired={askPin} />;
  const mayTryPin = passwordForced && pinLength !== null && (isOffline || wasUnavailable);
  return (
    <>
      <PasswordForm label={label} busy={busy} refusal={refusal} onSubmit={check} />
      {mayTryPin && <PosButton label="Riprova con il PIN" variant="text" onPress={askPin} />}
    </>
  );
}

import { useState } from 'react';
import { useIsShown } from '../../ui/use-is-shown';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { verifyPassword } from '../session/linked-accounts/till-accounts';
import { PasswordForm } from './password-form';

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
  const [refusal, setRefusal] = useState<string | null>(null);
  const [busy, run] = useOneAtATime();
  const isShown = useIsShown();

  const check = (password: string) =>
    void run(async () => {
      setRefusal(null);
      const answer = await verifyPassword(userId, password);
      // By now the question may be withdrawn, or be put to somebody else: a late answer lets nobody in.
      if (!isShown.current) return;
      if (answer === 'ok') onRight();
      else setRefusal(REFUSALS[answer]);
    });

  return <PasswordForm label={label} busy={busy} refusal={refusal} onSubmit={check} />;
}

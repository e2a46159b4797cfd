import { useState, type ReactNode } from 'react';
import { MAX_PIN_ATTEMPTS, type TillAccount } from '../session/linked-accounts/account-store';
import { verifyPin } from '../session/linked-accounts/till-accounts';
import { PinKeys } from './pin-keys';
import { usePinEntry } from './use-pin-entry';

/** A record from before PINs had a length: the shortest PIN there is. */
const PIN_LENGTH_UNKNOWN = 4;

interface PinCheckProps {
  account: TillAccount;
  onRight: () => void;
  /** It was wrong too often: the account asks for its password from now on. */
  onPasswordRequired?: () => void;
  /** What else can be done about the PIN. */
  children?: ReactNode;
}

/** Asks one account for its PIN, and tells by itself how many attempts are left. */
export function PinCheck({ account, onRight, onPasswordRequired, children }: PinCheckProps) {
  const { userId, pinLength, failedPins } = account;
  const [refusal, setRefusal] = useState<string | null>(null);
  const length = pinLength ?? PIN_LENGTH_UNKNOWN;
  const { filled, onKey } = usePinEntry(length, (pin) => {
    const answer = verifyPin(userId, pin);
    if (answer === 'ok') onRight();
    else if (answer === 'passwordRequired') onPasswordRequired?.();
    else setRefusal(attemptsLeft(MAX_PIN_ATTEMPTS - failedPins - 1));
  });
  return (
    <PinKeys
      length={length}
      filled={filled}
      refusal={refusal}
      onKey={(key) => {
        if (key !== 'backspace') setRefusal(null);
        onKey(key);
      }}
    >
      {children}
    </PinKeys>
  );
}

const attemptsLeft = (left: number) =>
  left === 1 ? 'PIN sbagliato. Ancora un tentativo.' : `PIN sbagliato. Ancora ${left} tentativi.`;

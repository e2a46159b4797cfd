import { useState } from 'react';
import { usePinEntry } from '../lock/use-pin-entry';
import { MAX_PIN_ATTEMPTS } from '../session/linked-accounts/account-store';
import type { TillAccount } from '../session/linked-accounts/account-store';
import { verifyPin } from '../session/linked-accounts/till-accounts';
import { PinKeys } from './pin-keys';

/** A record from before PINs had a length: the shortest PIN there is. */
const PIN_LENGTH_UNKNOWN = 4;

interface PinCheckProps {
  account: TillAccount;
  /** Wrong PINs are told here; after the last one the account asks for its password instead. */
  onAnswer: (answer: 'ok' | 'passwordRequired') => void;
}

/** Checks the PIN of one account. */
export function PinCheck({ account: { userId, pinLength, failedPins }, onAnswer }: PinCheckProps) {
  const [message, setMessage] = useState<string | null>(null);
  const length = pinLength ?? PIN_LENGTH_UNKNOWN;
  const { filled, onKey } = usePinEntry(length, (pin) => {
    const answer = verifyPin(userId, pin);
    if (answer === 'wrong') setMessage(attemptsLeft(MAX_PIN_ATTEMPTS - failedPins - 1));
    else onAnswer(answer);
  });
  return <PinKeys length={length} filled={filled} onKey={onKey} message={message} />;
}

const attemptsLeft = (left: number) =>
  left === 1 ? 'PIN sbagliato. Ancora un tentativo.' : `PIN sbagliato. Ancora ${left} tentativi.`;

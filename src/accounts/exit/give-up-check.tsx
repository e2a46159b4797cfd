import { useState } from 'react';
import { readSelectedLocationId } from '../../store/settings/session-choice';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Stack } from '../../ui/kit/layout/stack';
import { PosText } from '../../ui/kit/text/pos-text';
import { useStored } from '../../ui/use-stored';
import { accountCan } from '../authorize/account-can';
import { IdentityCheck, proofOf } from '../credentials/identity-check';
import { PasswordCheck } from '../credentials/password-check';
import { openAccountUi } from '../menu/account-ui';
import { useTillAccounts } from '../session/linked-accounts/till-accounts';
import { mayGiveUp } from './exit-rules';

interface GiveUpCheckProps {
  /** Over the lock page, where anybody may stand. */
  isLocked: boolean;
  onRight: () => void;
  /** Takes the question back. */
  onDismiss: () => void;
}

const LABEL = 'Conferma e cancella';

/** Asks for somebody who answers for what is lost with the device's data. */
export function GiveUpCheck({ isLocked, onRight, onDismiss }: GiveUpCheckProps) {
  const { accounts, active } = useTillAccounts();
  const [chosenId, setChosenId] = useState<string | null>(null);
  const people = useStored(
    (db) => {
      const where = readSelectedLocationId(db) ?? '';
      return mayGiveUp(accounts, (userId) => accountCan(db, userId, where, 'tillAccount.remove'));
    },
    [accounts],
  );
  if (!isLocked && active) {
    return (
      <>
        <PosText>{`Per confermare inserisci ${proofOf(active)} di ${active.displayName}.`}</PosText>
        <IdentityCheck account={active} label={LABEL} onRight={onRight} />
      </>
    );
  }
  const account = people.length === 1 ? people[0] : people.find(({ userId }) => userId === chosenId);
  // Whoever could confirm may have left the business: nobody's till stays locked for good.
  const comeIn = (
    <PosButton
      label="Aggiungi account"
      variant="text"
      onPress={() => {
        onDismiss();
        openAccountUi({ kind: 'login' });
      }}
    />
  );
  if (account) {
    return (
      <>
        <PosText>{`Per confermare inserisci la password di ${account.displayName}.`}</PosText>
        <PasswordCheck key={account.userId} account={account} label={LABEL} onRight={onRight} />
        {comeIn}
      </>
    );
  }
  return (
    <Stack>
      <PosText>
        {people.length === 0 ? 'Può confermare solo chi può togliere account da questa cassa.' : 'Chi conferma?'}
      </PosText>
      {people.map(({ userId, displayName }) => (
        <PosButton
          key={userId}
          label={displayName}
          variant="outlined"
          color="neutral"
          onPress={() => setChosenId(userId)}
        />
      ))}
      {comeIn}
    </Stack>
  );
}

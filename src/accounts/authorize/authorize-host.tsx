import { useEffect, useLayoutEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useIsPhone } from '../../ui/kit/screen-class';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { useStored } from '../../ui/use-stored';
import { openAccountUi, useAccountUi } from '../menu/account-ui';
import { useTillAccounts } from '../session/linked-accounts/till-accounts';
import { accountCan } from './account-can';
import { hostRequests, usePendingRequest, type PendingRequest } from './authorize';
import { protectedGesture } from './gestures';
import { IdentityCheck, proofOf } from '../credentials/identity-check';
import { SignerList } from './signer-list';

export interface AuthorizeHostProps {
  /** Of the till session; null outside of one. */
  locationId: string | null;
  /** Something stands in front that has to be answered first. */
  waits: boolean;
}

/** Where protected gestures are put to somebody who may sign them. It stands once, for the whole app. */
export function AuthorizeHost({ locationId, waits }: AuthorizeHostProps) {
  const { db } = useTill();
  useLayoutEffect(() => hostRequests(db, locationId), [db, locationId]);
  const pending = usePendingRequest();
  const { active, locked } = useTillAccounts();
  const isSigningIn = useAccountUi().kind === 'login';

  // The gesture was made by somebody who has left the till since: whoever came next doesn't know what they would sign.
  const isAbandoned = pending !== null && pending.askedBy !== (active?.userId ?? null);
  useEffect(() => {
    if (isAbandoned) pending.settle(null);
  }, [isAbandoned, pending]);

  if (!pending || isAbandoned || locked || isSigningIn || waits) return null;
  const { locationId: where } = pending;
  if (where === null) return <NowhereToAsk onClose={() => pending.settle(null)} />;
  return <AuthorizeDialog key={pending.id} pending={pending} locationId={where} />;
}

function NowhereToAsk({ onClose }: { onClose: () => void }) {
  return (
    <PosDialog
      visible
      icon={{ name: 'lock', tone: 'warning' }}
      title="Autorizzazione non disponibile"
      text="La cassa non ha ancora una sede in cui controllare i permessi: il gesto non è stato fatto. Scegli cassa e sede, poi riprova."
      onDismiss={onClose}
      cancel={<PosButton label="Chiudi" variant="outlined" color="neutral" onPress={onClose} />}
    />
  );
}

const LOCK = { name: 'lock', tone: 'primary' } as const;
const DIALOG_WIDTH_DP = 600;

function AuthorizeDialog({ pending, locationId }: { pending: PendingRequest; locationId: string }) {
  const { gesture, subject, settle } = pending;
  const { permission, title, question, holds = 'vale solo per questa modifica' } = protectedGesture(gesture);
  const isPhone = useIsPhone();
  const { accounts, active } = useTillAccounts();
  const [signerId, setSignerId] = useState<string | null>(null);
  const [message, setMessage] = useState<string | null>(null);

  const signers = useStored(
    (db) =>
      accounts.filter(
        ({ userId, hasSession }) =>
          userId !== active?.userId && hasSession && accountCan(db, userId, locationId, permission),
      ),
    [accounts, active, locationId, permission],
  );
  const signer = signers.find(({ userId }) => userId === signerId);
  const window = {
    visible: true,
    icon: LOCK,
    width: DIALOG_WIDTH_DP,
    onDismiss: () => settle(null),
    // Where "Indietro" was stands somebody who may sign with a single tap.
    page: signer?.userId ?? 'list',
  };

  if (!signer) {
    const name = active?.displayName.split(' ', 1)[0] ?? 'Questo accesso';
    const ask = isPhone ? 'Fallo autorizzare' : 'Fallo autorizzare da chi ha il permesso';
    return (
      <PosDialog
        {...window}
        title={title}
        text={`${name} non può ${question(subject)}. ${ask}: ${holds}.`}
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={() => settle(null)} />}
      >
        <SignerList
          signers={signers}
          onAdd={() => openAccountUi({ kind: 'login', approves: pending })}
          onChoose={({ userId, protection }) => {
            if (protection === 'none') return settle(userId);
            setMessage(null);
            setSignerId(userId);
          }}
        />
        {message !== null && (
          <PosText accessibilityRole="alert" tone="danger" weight="medium" style={styles.message}>
            {message}
          </PosText>
        )}
      </PosDialog>
    );
  }

  const { userId, displayName } = signer;
  return (
    <PosDialog
      {...window}
      title="Autorizza"
      text={`Inserisci ${proofOf(signer)} di ${displayName}.`}
      cancel={<PosButton label="Indietro" variant="outlined" color="neutral" onPress={() => setSignerId(null)} />}
    >
      <IdentityCheck
        account={signer}
        label="Autorizza"
        onRight={() => settle(userId)}
        onPasswordRequired={() => {
          setMessage('Troppi PIN sbagliati: ora serve la password.');
          setSignerId(null);
        }}
      />
    </PosDialog>
  );
}

const styles = StyleSheet.create({ message: { marginTop: spacing.md } });

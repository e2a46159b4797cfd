import { useState } from 'react';
import { formatCents } from '../../domain/money/cents';
import { messageOf } from '../../domain/message-of';
import { hubService } from '../../links/hub/hub';
import { LEDGER_REASON_LOTTERY_REFUSED } from '../../print/ledger/ledger-reasons';
import { LOTTERY_REFUSED_QUESTION } from '../../print/texts/failed-reason-text';
import { ACTION_IN_PROGRESS_TEXT, hubControlReason } from '../../print/texts/off-reasons';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useObserved } from '../../ui/kit/observed';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { useStored } from '../../ui/use-stored';

/** Wherever somebody is in the app, the guest whose lottery code was refused is still owed a receipt. */
export function LotteryRefusalPrompt() {
  useObserved(hubService.state);
  const [declined, setDeclined] = useState<ReadonlySet<string>>(new Set());
  const [failure, setFailure] = useState<{ id: string; text: string } | null>(null);
  const [busy, run] = useOneAtATime();

  const hub = hubService.getHubDeps();
  const refused = useStored(
    () =>
      hub?.ledger.failed().filter(({ kind, error }) => kind === 'receipt' && error === LEDGER_REASON_LOTTERY_REFUSED),
    [hub],
  );
  const receipt = refused?.find(({ id }) => !declined.has(id));
  if (!hub || !receipt) return null;

  const { id, amountCents } = receipt;
  const decline = () => setDeclined(new Set(declined).add(id));
  const reprint = () =>
    run(async () => {
      setFailure(null);
      const text = await hub.receipts
        .reprintWithoutLottery(id)
        .then((result) => (result.ok ? null : result.error), messageOf);
      if (text !== null) setFailure({ id, text });
    });
  return (
    <PosDialog
      // Each receipt in a window of its own: the second half of a double tap must not answer for the next one.
      key={id}
      visible
      title={`Scontrino${amountCents === null ? '' : ` da ${formatCents(amountCents)}`} rifiutato dalla RT`}
      text={LOTTERY_REFUSED_QUESTION}
      onDismiss={decline}
      problem={failure?.id === id ? failure.text : null}
      actions={
        <PosButton
          label="Ristampa senza codice"
          disabledReason={hubControlReason(hub.db, hub.locationId) ?? (busy ? ACTION_IN_PROGRESS_TEXT : null)}
          onPress={() => void reprint()}
        />
      }
      cancel={<PosButton label="No" variant="outlined" color="neutral" onPress={decline} />}
    >
      <PosText tone="muted">
        Il codice resta salvato sul pagamento. Con «No» lo scontrino resta fra i rifiutati, in Hub › Documenti.
      </PosText>
    </PosDialog>
  );
}

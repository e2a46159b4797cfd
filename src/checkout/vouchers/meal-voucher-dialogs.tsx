import { useState } from 'react';
import { graphqlExecutor } from '../../api/execute-graphql';
import { log } from '../../platform/log';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { useTill } from '../../ui/navigation/till';
import { useAfterHidden } from '../../ui/pages/after-hidden';
import { useOneAtATime } from '../../ui/use-one-at-a-time';
import { wayOut } from '../dialog/stage';
import { undoMealVoucher, type MealVoucherOutcome } from './meal-voucher';
import { mealVoucherNotice } from './meal-voucher-notice';
import { VoucherOutcomeWindow } from './voucher-outcome-window';

export interface MealVoucherDialogsProps {
  /** What became of the voucher that was scanned last; null once the operator has read it. */
  outcome: MealVoucherOutcome | null;
  onRead(): void;
  /** For the next voucher. */
  onScanAgain(): void;
}

const UNDO_FAILED = 'Non è stato possibile annullare l’uso: controlla la connessione e riprova.';

/** Tells what became of a meal voucher, and takes back the use of one that was scanned by mistake. */
export function MealVoucherDialogs({ outcome, onRead, onScanAgain }: MealVoucherDialogsProps) {
  const { locationId } = useTill();
  const [asks, ask] = useState(false);
  const [errorText, setErrorText] = useState<string | null>(null);
  const [isUndone, setUndone] = useState(false);
  const [isBusy, run] = useOneAtATime();
  const next = useAfterHidden();
  const valid = outcome?.kind === 'valid' ? outcome : null;

  const back = () => {
    setErrorText(null);
    ask(false);
  };
  const undo = () =>
    run(async () => {
      if (valid === null) return;
      setErrorText(null);
      try {
        await undoMealVoucher(graphqlExecutor, { locationId, redemptionId: valid.redemptionId });
      } catch (error) {
        log.error('buoni: uso del buono non annullato', error);
        return setErrorText(UNDO_FAILED);
      }
      back();
      onRead();
      next.run(() => setUndone(true));
    });
  return (
    <>
      {outcome && (
        <VoucherOutcomeWindow
          visible={!asks}
          isValid={valid !== null}
          notice={mealVoucherNotice(outcome)}
          onHidden={next.onHidden}
          onUndo={valid ? () => ask(true) : undefined}
          onClose={() => {
            onRead();
            if (!valid) next.run(onScanAgain);
          }}
        />
      )}
      <PosDialog
        visible={asks}
        title="Annullare l’uso del buono?"
        text="Il buono torna valido e il pasto non risulta più pagato."
        problem={errorText}
        onDismiss={back}
        onHidden={next.onHidden}
        cancel={wayOut('Indietro', back)}
        actions={<PosButton label={isBusy ? 'Annullo…' : 'Annulla l’uso'} color="error" onPress={() => void undo()} />}
      />
      <PosDialog
        visible={isUndone}
        title="Uso annullato"
        text="Il buono torna valido: si può inquadrare di nuovo."
        onDismiss={() => setUndone(false)}
        cancel={wayOut('Chiudi', () => setUndone(false))}
      />
    </>
  );
}

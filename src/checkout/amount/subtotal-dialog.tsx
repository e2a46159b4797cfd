import { useState } from 'react';
import { computeCashChange } from '../../domain/money/cash-change';
import { formatCents } from '../../domain/money/cents';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { CashChangePanel, NO_CASH, receivedCents } from './cash-change-panel';

export interface SubtotalDialogProps {
  /** What is still to be paid. */
  dueCents: number;
  /** Something was collected before. */
  partial: boolean;
  /** Why the checkout can't open now. */
  blockedReason?: string | null;
  onCollect(): void;
  onDismiss(): void;
}

/** Counts what a guest hands over, and says the change. It exists only while it is open. */
export function SubtotalDialog({ dueCents, partial, blockedReason, onCollect, onDismiss }: SubtotalDialogProps) {
  const [received, setReceived] = useState(NO_CASH);
  const missingCents = -computeCashChange(dueCents, receivedCents(received));
  const missing = missingCents > 0 ? `Mancano ${formatCents(missingCents)}.` : null;
  return (
    <PosDialog
      visible
      title="Subtotale"
      onDismiss={onDismiss}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
      actions={
        <PosButton
          label="Incassa"
          disabledReason={blockedReason ? `Non si incassa: ${blockedReason}.` : missing}
          reasonHidden={!blockedReason}
          onPress={onCollect}
        />
      }
    >
      <CashChangePanel
        dueCents={dueCents}
        dueLabel={partial ? 'Resta' : 'Totale'}
        received={received}
        onReceive={setReceived}
      />
    </PosDialog>
  );
}

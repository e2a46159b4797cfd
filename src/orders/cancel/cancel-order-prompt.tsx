import type { LocalDb } from '../../store/local-db';
import { resolveOrderId } from '../../store/orders/work-order';
import { collectedCentsOf } from '../../store/payments/collected-money';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';

export interface CancelTarget {
  id: string;
  /** What the page that asks calls the order. */
  title: string;
  totalCents: number;
}

interface CancelOrderPromptProps {
  db: LocalDb;
  /** Null while nothing is asked. */
  target: CancelTarget | null;
  onConfirm: (target: CancelTarget) => void;
  onDismiss: () => void;
}

export function CancelOrderPrompt({ db, target, onConfirm, onDismiss }: CancelOrderPromptProps) {
  const collectedCents = target ? collectedCentsOf(db, resolveOrderId(db, target.id) ?? target.id) : 0;
  return (
    <PosDialog
      visible={target !== null}
      title="Annullare questo ordine?"
      icon={{ name: 'trash-2', tone: 'danger' }}
      text={target && `${target.title} · ${formatEuro(target.totalCents)}. L’ordine esce dalla sala e non si riapre.`}
      onDismiss={onDismiss}
      actions={
        <PosButton
          label="Annulla l’ordine"
          color="error"
          disabledReason={collectedCents > 0 ? 'c’è già un incasso: l’ordine si chiude, non si annulla' : undefined}
          onPress={() => {
            onDismiss();
            if (target) onConfirm(target);
          }}
        />
      }
      cancel={<PosButton label="Lascialo aperto" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      {collectedCents > 0 && (
        <PosText tone="danger" weight="medium">
          {`Questo ordine ha ${formatEuro(collectedCents)} già incassati.`}
        </PosText>
      )}
    </PosDialog>
  );
}

import { useState } from 'react';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { formatEuro } from '../../ui/kit/text/euro';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { askedAgain, cancelBlock, cancelQuestion, type CancelQuestion, type CancelTarget } from './cancel-question';

interface CancelOrderPromptProps {
  /** Null while nothing is asked. */
  target: CancelTarget | null;
  onConfirm: (target: CancelTarget) => void;
  onDismiss: () => void;
}

export function CancelOrderPrompt({ target, onConfirm, onDismiss }: CancelOrderPromptProps) {
  const { db } = useTill();
  const [asked, ask] = useState<CancelQuestion | null>(null);
  if (target !== (asked?.target ?? null)) ask(target && cancelQuestion(db, target));
  const confirm = () => {
    const again = asked && askedAgain(db, asked);
    if (again) return ask(again);
    onDismiss();
    if (target) onConfirm(target);
  };
  return (
    <PosDialog
      visible={asked !== null}
      title="Annullare questo ordine?"
      icon={{ name: 'trash-2', tone: 'danger' }}
      text={asked && questionText(asked)}
      page={String(asked?.totalCents)}
      onDismiss={onDismiss}
      actions={
        <PosButton
          label="Annulla l’ordine"
          color="error"
          disabledReason={asked ? cancelBlock(asked) : undefined}
          onPress={confirm}
        />
      }
      cancel={<PosButton label="Lascialo aperto" variant="outlined" color="neutral" onPress={onDismiss} />}
    >
      {asked && (asked.isAgain || asked.collectedCents > 0) && (
        <PosText accessibilityRole="alert" tone="danger" weight="medium">
          {[asked.isAgain && 'Il conto è appena cambiato.', paidText(asked)].filter(Boolean).join(' ')}
        </PosText>
      )}
    </PosDialog>
  );
}

const questionText = ({ target: { title }, totalCents, isInKitchen }: CancelQuestion) =>
  [`${title} · ${formatEuro(totalCents)}. L’ordine esce dalla sala e non si riapre.`, isInKitchen && STILL_COOKED]
    .filter(Boolean)
    .join(' ');

const STILL_COOKED = 'La comanda è già in cucina: avvisa chi cucina.';

const paidText = ({ collectedCents }: CancelQuestion) =>
  collectedCents > 0 && `Questo ordine ha ${formatEuro(collectedCents)} già incassati.`;

import { useLayoutEffect, useState } from 'react';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../ui/kit/controls/pos-text-input';
import { Stack } from '../../ui/kit/layout/stack';
import { PosDialog } from '../../ui/kit/surfaces/pos-dialog';
import { PosText } from '../../ui/kit/text/pos-text';
import { useTill } from '../../ui/navigation/till';
import { beginNote, saveNote } from './order-note';

export interface OrderNoteDialogProps {
  orderId: string;
  /** Why nothing can be written on the order. */
  writeReason?: string;
  /** Somebody is typing; whoever takes the window away asks first whether all of it is kept. */
  onTyping(isKept: () => boolean): () => void;
  onDismiss(): void;
  /** For whoever has changed the order. */
  onChanged(): void;
}

const TITLE = 'Nota dell’ordine';

/** Writes what the staff should know about the whole order. It exists only while it is open. */
export function OrderNoteDialog({ orderId, writeReason, onTyping, onDismiss, onChanged }: OrderNoteDialogProps) {
  const { db } = useTill();
  const [draft, setDraft] = useState(() => beginNote(db, orderId));
  useLayoutEffect(() => onTyping(() => draft.text === (draft.base ?? '')), [draft, onTyping]);
  const save = () => {
    const unsaved = saveNote(db, orderId, draft);
    if (unsaved) return setDraft(unsaved);
    onDismiss();
    onChanged();
  };
  return (
    <PosDialog
      visible
      title={TITLE}
      problem={draft.error}
      onDismiss={onDismiss}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onDismiss} />}
      actions={<PosButton label="Salva" disabledReason={writeReason} onPress={save} />}
    >
      <Stack>
        <PosTextInput
          multiline
          autoFocus
          accessibilityLabel={TITLE}
          placeholder="Per esempio: tavolo di fretta, conto separato"
          value={draft.text}
          onChangeText={(text) => setDraft({ ...draft, text })}
        />
        <PosText variant="caption" tone="muted">
          In cucina non arriva: allergie e richieste scrivile sul piatto, in «Nota per la cucina». La nota resta
          sull’ordine, e l’icona sulla barra resta accesa finché c’è. Svuotarla la toglie.
        </PosText>
      </Stack>
    </PosDialog>
  );
}

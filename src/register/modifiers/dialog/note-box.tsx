import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import { Field } from '../../../ui/kit/forms/field';
import { PosText } from '../../../ui/kit/text/pos-text';
import type { ModifierSession } from '../modifier-session';

interface NoteBoxProps {
  session: ModifierSession;
  note: string;
  canWrite: boolean;
}

export function NoteBox({ session, note, canWrite }: NoteBoxProps) {
  const { target } = session;
  return (
    <Field label="Nota per la cucina" tone="muted">
      <PosTextInput
        multiline
        accessibilityLabel="Nota per la cucina"
        placeholder="es. senza glutine"
        value={note}
        onChangeText={session.write}
        editable={canWrite}
      />
      {target.mode === 'existing' && target.isInKitchen() && (
        <PosText variant="caption" tone="muted">
          La riga è già in cucina: la nota cambia solo se stampi la correzione.
        </PosText>
      )}
    </Field>
  );
}

import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { PosButton } from '../../../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../../../ui/kit/controls/pos-text-input';
import { Row } from '../../../../../ui/kit/layout/row';
import { useTellDirty } from '../../../../compile/step-props';
import { useWhileOpen } from '../../../../compile/while-open';

interface NoteComposerProps {
  busy: boolean;
  onTyped: (isTyped: boolean) => void;
  /** Answers whether the note was stored. */
  onAdd: (text: string) => Promise<boolean>;
  onClose: () => void;
}

export function NoteComposer({ busy, onTyped, onAdd, onClose }: NoteComposerProps) {
  const [text, setText] = useState('');
  const latest = useWhileOpen({ text, onClose });
  const body = text.trim();
  useTellDirty(body !== '', onTyped);

  async function add(): Promise<void> {
    const isAdded = await onAdd(body);
    // Whoever typed on meanwhile still has that to add.
    if (isAdded && latest.current?.text === text) latest.current.onClose();
  }

  return (
    <>
      <PosTextInput
        multiline
        accessibilityLabel="Nuova nota"
        placeholder="Scrivi una nota"
        value={text}
        onChangeText={setText}
      />
      <Row>
        <PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} style={styles.button} />
        <PosButton
          label="Aggiungi"
          disabledReason={busy ? 'Un attimo…' : body ? null : 'Scrivi la nota.'}
          onPress={() => void add()}
          style={styles.button}
        />
      </Row>
    </>
  );
}

const styles = StyleSheet.create({
  button: { flex: 1 },
});

import { useState } from 'react';
import type { ExtensionReason } from '../../../domain/works/field-work';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosTextInput } from '../../../ui/kit/controls/pos-text-input';
import { Stack } from '../../../ui/kit/layout/stack';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { ChoiceDialog } from '../../planning/form/choice/choice-dialog';
import { Field } from '../../planning/form/field';
import { SelectField } from '../../planning/form/select-field';
import { useSaving } from '../use-saving';
import { EXTENSION_REASONS } from './extensions';

interface ExtensionDialogProps {
  onSend: (reason: ExtensionReason, note: string | null) => void;
  onClose: () => void;
}

/** Asks the office for more time. */
export function ExtensionDialog({ onSend, onClose }: ExtensionDialogProps) {
  const [chosen, setChosen] = useState<(typeof EXTENSION_REASONS)[number] | null>(null);
  const [note, setNote] = useState('');
  const [choosing, setChoosing] = useState(false);
  const [problem, save] = useSaving();
  return (
    <>
      <PosDialog
        visible={!choosing}
        title="Proroga"
        problem={problem}
        onDismiss={onClose}
        cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
        actions={
          <PosButton
            label="Invia"
            disabledReason={chosen ? null : 'Scegli il motivo.'}
            onPress={() => chosen && save(() => onSend(chosen.key, note.trim() || null))}
          />
        }
      >
        <Stack gap="md">
          <Field label="Motivo">
            <SelectField
              value={chosen?.label ?? null}
              placeholder="Scegli il motivo"
              accessibilityLabel={`Motivo: ${chosen?.label ?? 'da scegliere'}`}
              onPress={() => setChoosing(true)}
            />
          </Field>
          <Field label="Nota">
            <PosTextInput multiline accessibilityLabel="Nota" value={note} onChangeText={setNote} />
          </Field>
        </Stack>
      </PosDialog>
      {choosing && (
        <ChoiceDialog
          title="Motivo"
          choices={EXTENSION_REASONS}
          selectedKey={chosen?.key ?? null}
          onPick={(picked) => {
            setChosen(EXTENSION_REASONS.find(({ key }) => key === picked) ?? null);
            setChoosing(false);
          }}
          onClose={() => setChoosing(false)}
        />
      )}
    </>
  );
}

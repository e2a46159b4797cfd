import { useState, type ReactNode } from 'react';
import { PosButton } from '../../../../ui/kit/controls/pos-button';
import type { FormProblem } from '../../../../ui/kit/forms/form-problem';
import { Stack } from '../../../../ui/kit/layout/stack';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';
import { useIsShown } from '../../../../ui/use-is-shown';
import { problemOf } from '../../form/problem-of';
import { useWriter } from '../../form/use-writer';
import type { Checked } from './address-draft';
import { LITE_PROBLEM_PART, LITE_PROBLEM_TEXT, type LiteProblem } from './lite-customer';

interface CreationDialogProps<Input, Created> {
  title: string;
  /** What was typed, as it would be sent. */
  checked: Checked<Input, LiteProblem>;
  send: (input: Input) => Promise<Created>;
  onCreated: (created: Created) => void;
  onFailed?: (error: unknown) => void;
  onClose: () => void;
  /** Where to look for what may be there already. */
  foundIn: string;
  children: ReactNode;
}

/** Writes down somebody or somewhere new, at once. */
export function CreationDialog<Input, Created>(dialog: CreationDialogProps<Input, Created>) {
  const { title, checked, send, onCreated, onFailed, onClose, foundIn, children } = dialog;
  const writer = useWriter();
  const [problem, setProblem] = useState<FormProblem | null>(null);

  // Whoever closed the dialog has gone on to something else: an answer that comes now must not change it.
  const isOpen = useIsShown();

  async function create(): Promise<void> {
    if (!checked.ok) {
      const { problem } = checked;
      return setProblem({ text: LITE_PROBLEM_TEXT[problem], part: LITE_PROBLEM_PART[problem] });
    }
    setProblem(null);
    const result = await writer.run(() =>
      send(checked.input).catch((error: unknown) => {
        if (isOpen.current) onFailed?.(error);
        throw error;
      }),
    );
    if (result.ok && isOpen.current) onCreated(result.value);
  }

  return (
    <PosDialog
      visible
      title={title}
      onDismiss={onClose}
      problem={problem ?? problemOf(null, writer.error, foundIn)}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
      actions={
        <PosButton label="Crea" disabledReason={writer.busy ? 'Sto salvando…' : null} onPress={() => void create()} />
      }
    >
      <Stack gap="md">{children}</Stack>
    </PosDialog>
  );
}

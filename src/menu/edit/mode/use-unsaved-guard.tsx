import { useState, type ReactNode } from 'react';
import { Keyboard } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { useKeyboardVisible } from '../../../ui/kit/keyboard-visible';
import { PosDialog } from '../../../ui/kit/surfaces/pos-dialog';
import { catalogEditDraft, hasUnsavedCatalogEdit } from '../access/edit-draft';
import { SAVING } from '../rules/off-reasons';

export type Guard = (action: () => void) => void;

/** Whatever would drop the open form asks first, when something in it isn't saved. */
export function useUnsavedGuard(): [guard: Guard, dialog: ReactNode] {
  const [waiting, wait] = useState<{ action: () => void } | null>(null);
  const [saving, setSaving] = useState(false);
  const isTyping = useKeyboardVisible();

  const guard: Guard = (action) => {
    if (!hasUnsavedCatalogEdit()) return action();
    Keyboard.dismiss();
    wait({ action });
  };
  const drop = () => wait(null);
  const go = () => {
    drop();
    waiting?.action();
  };
  const saveAndGo = async () => {
    setSaving(true);
    const isSaved = (await catalogEditDraft.get()?.save()) ?? true;
    setSaving(false);
    if (isSaved) go();
    else drop();
  };

  const busy = saving ? SAVING : undefined;
  const dialog = (
    <PosDialog
      visible={waiting !== null && !isTyping}
      title="Modifiche non salvate"
      text="La scheda ha modifiche che non hai salvato."
      onDismiss={saving ? undefined : drop}
      cancel={<PosButton label="Annulla" variant="outlined" color="neutral" disabledReason={busy} onPress={drop} />}
      actions={
        <>
          <PosButton label="Esci senza salvare" variant="outlined" color="error" disabledReason={busy} onPress={go} />
          <PosButton
            label="Salva ed esci"
            disabledReason={busy ?? (waiting ? catalogEditDraft.get()?.blockedReason() : undefined)}
            onPress={() => void saveAndGo()}
          />
        </>
      }
    />
  );
  return [guard, dialog];
}

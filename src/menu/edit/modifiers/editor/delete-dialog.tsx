import { PosButton } from '../../../../ui/kit/controls/pos-button';
import { PosDialog } from '../../../../ui/kit/surfaces/pos-dialog';

interface DeleteDialogProps {
  visible: boolean;
  name: string;
  onDelete(): void;
  onClose(): void;
}

export const DeleteDialog = ({ visible, name, onDelete, onClose }: DeleteDialogProps) => (
  <PosDialog
    visible={visible}
    icon={{ name: 'trash-2', tone: 'danger' }}
    title={`Eliminare «${name.trim() || 'questo gruppo'}»?`}
    text="Il gruppo sparisce da tutti i piatti dove vale. I prodotti delle sue opzioni restano."
    onDismiss={onClose}
    actions={<PosButton label="Elimina" color="error" onPress={onDelete} />}
    cancel={<PosButton label="Annulla" variant="outlined" color="neutral" onPress={onClose} />}
  />
);

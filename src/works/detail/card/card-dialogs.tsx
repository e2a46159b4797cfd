import type { WorkCustomerItem } from '../../../api/operations/work-customers';
import type { WorkCapabilities } from '../../../domain/works/capabilities';
import type { FieldWork } from '../../../domain/works/field-work';
import { useWorkGestures } from '../../data/on-device/use-work-gestures';
import { ExtensionDialog } from '../actions/extension-dialog';
import type { StatusAction } from '../actions/footer-plan';
import { MoreActionsDialog } from '../actions/more-actions-dialog';

export type CardDialog = 'more' | 'extension' | 'customer';

interface CardDialogsProps {
  dialog: CardDialog | null;
  onDialog: (dialog: CardDialog | null) => void;
  locationId: string;
  work: FieldWork;
  caps: WorkCapabilities;
  customer: WorkCustomerItem | null;
  actions: readonly StatusAction[];
  mayAskMoreTime: boolean;
  /** The customer has all that an invoice needs. */
  onCompleted: () => void;
}

export function CardDialogs({ dialog, onDialog, locationId, work, actions, mayAskMoreTime }: CardDialogsProps) {
  const { changeStatus, requestExtension } = useWorkGestures(locationId, work.businessId);
  const close = () => onDialog(null);
  if (dialog === 'more') {
    return (
      <MoreActionsDialog
        actions={actions}
        busy={false}
        onPick={({ to }) => {
          close();
          changeStatus({ workId: work.id, status: to });
        }}
        onClose={close}
        onAskMoreTime={mayAskMoreTime ? () => onDialog('extension') : undefined}
      />
    );
  }
  if (dialog === 'extension') {
    return (
      <ExtensionDialog
        onSend={(reason, note) => {
          requestExtension({ workId: work.id, reason, note });
          close();
        }}
        onClose={close}
      />
    );
  }
  return null;
}

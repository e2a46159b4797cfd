import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import type { WorkCapabilities } from '../../../domain/works/capabilities';
import type { FieldWork } from '../../../domain/works/field-work';
import { useTill } from '../../../ui/navigation/till';
import { useWorkGestures } from '../../data/on-device/use-work-gestures';
import { ExtensionDialog } from '../actions/extension-dialog';
import type { StatusAction } from '../actions/footer-plan';
import { MoreActionsDialog } from '../actions/more-actions-dialog';
import { CustomerStepper } from '../complete-customer/customer-stepper';
import type { Opening } from '../use-opening';

export interface CardDialog {
  kind: 'more' | 'extension' | 'customer';
}

interface CardDialogsProps {
  dialogs: Opening<CardDialog>;
  work: FieldWork;
  caps: WorkCapabilities;
  customer: WorkCustomerItem | null;
  actions: readonly StatusAction[];
  mayAskMoreTime: boolean;
  /** The customer has all that an invoice needs. */
  onCompleted: () => void;
}

export function CardDialogs({ dialogs, work, caps, customer, actions, mayAskMoreTime, onCompleted }: CardDialogsProps) {
  const { changeStatus, requestExtension } = useWorkGestures(useTill().locationId, work.businessId);
  const { opening } = dialogs;
  const close = () => opening && dialogs.close(opening);
  if (opening?.kind === 'more') {
    return (
      <MoreActionsDialog
        actions={actions}
        busy={false}
        onPick={({ to }) => {
          changeStatus({ workId: work.id, status: to });
          close();
        }}
        onClose={close}
        onAskMoreTime={mayAskMoreTime ? () => dialogs.open({ kind: 'extension' }) : undefined}
      />
    );
  }
  if (opening?.kind === 'extension') {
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
  if (opening?.kind === 'customer' && customer) {
    return (
      <CustomerStepper
        customer={customer}
        office={caps.officeCustomerWrite}
        onPromoted={() => {
          close();
          onCompleted();
        }}
        onClose={close}
      />
    );
  }
  return null;
}

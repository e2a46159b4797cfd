import type { CustomerToInvoice } from '../../api/operations/customers/invoicing';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { useIsPhone } from '../../ui/kit/screen-class';
import { issueBlock } from './document-rows';

/** On a phone the words would leave no room for the customer's name. */
export function IssueButton({ entry, onPress }: { entry: CustomerToInvoice; onPress: () => void }) {
  const icon = useIsPhone() ? 'file-text' : undefined;
  return <PosButton label="Emetti fattura" icon={icon} disabledReason={issueBlock(entry)} onPress={onPress} />;
}

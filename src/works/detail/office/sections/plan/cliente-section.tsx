import type { WorkCustomerItem } from '../../../../../api/operations/works/work-customers';
import { PosButton } from '../../../../../ui/kit/controls/pos-button';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { openPhone } from '../../../contact-links';
import { LinkRow } from '../../section-kit/link-row';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';

interface ClienteSectionProps {
  customer: Pick<WorkCustomerItem, 'displayName' | 'phone'> | null;
  /** Absent unless the customer still lacks what an invoice needs, and may be given it here. */
  onPromote?: () => void;
  onNotice: (text: string) => void;
  onLayout: OnSectionLayout;
}

export function ClienteSection({ customer, onPromote, onNotice, onLayout }: ClienteSectionProps) {
  const phone = customer?.phone;
  return (
    <SectionCard title="Cliente" onLayout={onLayout}>
      <PosText weight="bold">{customer?.displayName ?? 'Nessun cliente'}</PosText>
      {phone && <LinkRow icon="phone" text={phone} onPress={() => openPhone(phone, onNotice)} />}
      {onPromote && <PosButton label="Completa" variant="outlined" onPress={onPromote} />}
    </SectionCard>
  );
}

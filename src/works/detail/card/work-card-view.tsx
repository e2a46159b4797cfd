import { StyleSheet } from 'react-native';
import type { WorkCustomerItem } from '../../../api/operations/works/work-customers';
import type { FieldWork } from '../../../domain/works/field-work';
import { addressLine } from '../../../domain/works/labels/work-labels';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import type { IconName } from '../../../ui/kit/text/icon-glyphs';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import type { WorkCard } from '../../compile/cards/detail-cards';
import { openMaps, openPhone } from '../contact-links';
import { cardActionLabel, cardLines, cardTitle, customerPhone } from './card-texts';
import { WorkCardSection } from './work-card-section';

interface WorkCardViewProps {
  card: WorkCard;
  work: FieldWork;
  customer: WorkCustomerItem | null;
  staffMemberId: string | null | undefined;
  timeZone: string;
  /** Absent while nothing can be done about the card here. */
  onAction?: () => void;
  /** Opens the work in the back office. */
  onWeb?: () => void;
  /** Why a link didn't open. */
  onNotice: (text: string) => void;
}

export function WorkCardView({ card, onAction, ...facts }: WorkCardViewProps) {
  const { id, required, filled } = card;
  const link = linkOf(card, facts);
  const lines = cardLines(id, { ...facts, required }).map((line, place) => (
    <PosText key={place} tone={place === 0 ? 'default' : 'muted'}>
      {line}
    </PosText>
  ));
  return (
    <WorkCardSection
      title={cardTitle(id, facts.work)}
      required={required}
      filled={filled}
      actionLabel={cardActionLabel(card)}
      onAction={onAction}
    >
      {lines.length > 0 && (
        <>
          {lines}
          {link && (
            <PosButton
              label={link.label}
              leadingIcon={link.icon}
              variant="soft"
              color="neutral"
              onPress={link.onPress}
              style={styles.link}
            />
          )}
        </>
      )}
    </WorkCardSection>
  );
}

interface CardLink {
  label: string;
  icon?: IconName;
  onPress: () => void;
}

/** The way from a card to the telephone, the maps or the back office. */
function linkOf({ id }: WorkCard, { onWeb, onNotice, ...facts }: Omit<WorkCardViewProps, 'card'>): CardLink | null {
  switch (id) {
    case 'customer': {
      const phone = customerPhone(facts);
      return phone ? { label: 'Chiama', icon: 'phone', onPress: () => openPhone(phone, onNotice) } : null;
    }
    case 'where': {
      const address = addressLine(facts.work.address);
      return address ? { label: 'Naviga', icon: 'navigation', onPress: () => openMaps(address, onNotice) } : null;
    }
    case 'checklists':
      return onWeb ? { label: 'Web', onPress: onWeb } : null;
    default:
      return null;
  }
}

const styles = StyleSheet.create({ link: { alignSelf: 'flex-start', marginTop: spacing.xs } });

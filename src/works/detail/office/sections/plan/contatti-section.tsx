import { View } from 'react-native';
import type { RemoteContact } from '../../../../../api/operations/works/works';
import { PosText } from '../../../../../ui/kit/text/pos-text';
import { openMail, openPhone } from '../../../contact-links';
import { LinkRow } from '../../section-kit/link-row';
import { SectionCard, type OnSectionLayout } from '../../section-kit/section-card';
import { personName } from '../../section-kit/section-texts';

interface ContattiSectionProps {
  contacts: readonly RemoteContact[];
  onNotice: (text: string) => void;
  onLayout: OnSectionLayout;
}

export const ContattiSection = ({ contacts, onNotice, onLayout }: ContattiSectionProps) => (
  <SectionCard title="Contatti" onLayout={onLayout}>
    {contacts.length === 0 && <PosText tone="muted">Nessun contatto registrato.</PosText>}
    {contacts.map((contact) => {
      const { id, phone, email } = contact;
      const name = personName(contact);
      return (
        <View key={id}>
          {name !== '' && <PosText weight="bold">{name}</PosText>}
          {phone && <LinkRow icon="phone" text={phone} caption="Telefono" onPress={() => openPhone(phone, onNotice)} />}
          {email && <LinkRow icon="mail" text={email} caption="Email" onPress={() => openMail(email, onNotice)} />}
        </View>
      );
    })}
  </SectionCard>
);

import { StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { DetailCard } from '../../ui/pages/detail/detail-card';

export function CustomerCard({ name, onOpen }: { name: string; onOpen?: () => void }) {
  return (
    <DetailCard title="Cliente">
      <PosText variant="title">{name}</PosText>
      {onOpen && <PosButton label="Apri la scheda cliente" variant="text" onPress={onOpen} style={styles.link} />}
    </DetailCard>
  );
}

interface ReopenCardProps {
  onReopen: () => void;
  disabledReason?: string;
  /** Why it didn't work the last time. */
  notice: string | null;
}

export function ReopenCard({ onReopen, disabledReason, notice }: ReopenCardProps) {
  return (
    <DetailCard title="Azioni">
      <PosButton
        label="Riapri come nuovo ordine"
        variant="outlined"
        color="neutral"
        leadingIcon="undo-2"
        disabledReason={disabledReason}
        onPress={onReopen}
      />
      {notice !== null && <PosText tone="danger">{notice}</PosText>}
      <PosText variant="caption" tone="muted">
        Crea un ordine nuovo con le stesse righe ai prezzi di oggi. L’originale resta com’è.
      </PosText>
    </DetailCard>
  );
}

// Its words begin where those above do.
const styles = StyleSheet.create({ link: { alignSelf: 'flex-start', marginLeft: -spacing.md } });

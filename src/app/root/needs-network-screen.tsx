import { StyleSheet } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Panel } from '../../ui/kit/surfaces/panel';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { ShortPage } from './short-page';

interface NeedsNetworkScreenProps {
  onRetry: () => void;
  onLogout: () => void;
}

/** For somebody whom this device doesn't know yet, while the cloud can't tell it. */
export function NeedsNetworkScreen({ onRetry, onLogout }: NeedsNetworkScreenProps) {
  return (
    <ShortPage>
      <Panel style={styles.panel}>
        <PosText weight="medium">Serve la rete</PosText>
        <PosText tone="muted">Non riesco a leggere il tuo profilo: collega il dispositivo e riprova.</PosText>
        <PosButton label="Riprova" onPress={onRetry} />
      </Panel>
      <PosButton label="Esci" variant="outlined" color="neutral" onPress={onLogout} />
    </ShortPage>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.md },
});

import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../ui/kit/controls/pos-button';
import { Row } from '../../ui/kit/layout/row';
import { Panel } from '../../ui/kit/surfaces/panel';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';
import { useCallConnection, type CallConnection } from '../link/call-provider';

const STATUS_TEXTS: Record<CallConnection['status'], string> = {
  unavailable: 'Chiamata non disponibile su questo dispositivo',
  unpaired: 'Nessun telefono abbinato',
  connecting: 'Connessione in corso…',
  connected: 'Telefono collegato',
  disconnected: 'Telefono non collegato',
};

const OUTLINED = { variant: 'outlined', color: 'neutral' } as const;

/** How the link to the phone is, and what can be done about it. */
export function ConnectionCard({ onPair }: { onPair: () => void }) {
  const { status, deviceName, retry, forget } = useCallConnection();
  return (
    <View style={styles.margin}>
      <Panel style={styles.card}>
        <View>
          <PosText weight="medium">{STATUS_TEXTS[status]}</PosText>
          {deviceName ? <PosText tone="muted">{deviceName}</PosText> : null}
        </View>
        <Row wrap>
          {status === 'disconnected' && <PosButton label="Riprova" {...OUTLINED} onPress={retry} />}
          <PosButton label="Abbina telefono" {...OUTLINED} onPress={onPair} />
          {deviceName !== null && <PosButton label="Dimentica" {...OUTLINED} onPress={forget} />}
        </Row>
      </Panel>
    </View>
  );
}

const styles = StyleSheet.create({
  margin: { padding: spacing.md },
  card: { gap: spacing.md },
});

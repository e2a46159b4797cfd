import { StyleSheet } from 'react-native';
import { PosTextInput } from '../../../../src/ui/kit/controls/pos-text-input';
import { Field } from '../../../../src/ui/kit/forms/field';
import { Panel } from '../../../../src/ui/kit/surfaces/panel';
import { PosText } from '../../../../src/ui/kit/text/pos-text';
import { Group } from './group';

export function Fields() {
  return (
    <>
      <Group title="Campi">
        <PosTextInput accessibilityLabel="Nome" placeholder="Nome" style={styles.field} />
        <PosTextInput accessibilityLabel="Importo" defaultValue="12,50" inputMode="decimal" style={styles.field} />
        <PosTextInput accessibilityLabel="Password" defaultValue="segreta" secureTextEntry style={styles.field} />
        <Field label="Nota">
          <PosTextInput accessibilityLabel="Nota" placeholder="Nota per la cucina" multiline style={styles.field} />
        </Field>
      </Group>
      <Group title="Riquadri">
        <Panel>
          <PosText>Con margine</PosText>
        </Panel>
        <Panel padded={false}>
          <PosText>Senza margine</PosText>
        </Panel>
      </Group>
    </>
  );
}

const styles = StyleSheet.create({ field: { width: 260 } });

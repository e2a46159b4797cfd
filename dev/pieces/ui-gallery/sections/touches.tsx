import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { PosButton } from '../../../../src/ui/kit/controls/pos-button';
import { PosPressable, type PosPressableProps } from '../../../../src/ui/kit/controls/pos-pressable';
import { PosText } from '../../../../src/ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../../../src/ui/kit/theme';
import { Group } from './group';

/** What each kind of press does, written down as it happens. */
export function Touches() {
  const [log, setLog] = useState<string[]>([]);
  const note = (what: string) => () => setLog((before) => [...before, what]);
  return (
    <>
      <Group title="Tocca, tieni, trascina fuori">
        <Box name="Tocco" onPress={note('tocco')} />
        <Box name="Lungo" onPress={note('tocco')} onLongPress={note('lungo')} />
        <Box name="Nascosto" onPress={note('tocco')} onLongPress={note('lungo')} onHiddenLongPress={note('nascosto')} />
        <Box name="Spento" onPress={note('tocco')} disabled />
        <Box
          name="Casella"
          accessibilityRole="checkbox"
          accessibilityState={{ checked: true }}
          onPress={note('casella')}
        />
        <PosPressable accessibilityRole="button" accessibilityLabel="Fuori" onPress={note('fuori')} style={styles.box}>
          <PosText>Fuori</PosText>
          <Box name="Dentro" onPress={note('dentro')} />
        </PosPressable>
      </Group>
      <PosButton label="Azzera" variant="outlined" color="neutral" onPress={() => setLog([])} />
      <PosText testID="log">{log.join(' ')}</PosText>
    </>
  );
}

function Box({ name, ...press }: PosPressableProps & { name: string }) {
  return (
    <PosPressable accessibilityRole="button" accessibilityLabel={name} {...press} style={styles.box}>
      <PosText>{name}</PosText>
    </PosPressable>
  );
}

const styles = StyleSheet.create({
  box: {
    minWidth: 100,
    minHeight: 64,
    padding: spacing.md,
    borderWidth: 2,
    borderColor: colors.border,
    borderRadius: shape.tile,
  },
});

import { StyleSheet, View } from 'react-native';
import { Tile } from '../../../../ui/kit/controls/tile';
import { PosText } from '../../../../ui/kit/text/pos-text';
import { spacing } from '../../../../ui/kit/theme';

interface ChoiceTilesProps<Value> {
  choices: readonly { value: Value; label: string }[];
  chosen: Value | null;
  disabledReason?: string;
  onChoose(value: Value): void;
}

export function ChoiceTiles<Value>({ choices, chosen, disabledReason, onChoose }: ChoiceTilesProps<Value>) {
  return (
    <View style={styles.tiles}>
      {choices.map(({ value, label }) => {
        const selected = value === chosen;
        return (
          <Tile
            key={label}
            tone={selected ? 'primary' : 'neutral'}
            selected={selected}
            disabledReason={disabledReason}
            onPress={() => onChoose(value)}
          >
            <PosText weight={selected ? 'medium' : 'regular'}>{label}</PosText>
          </Tile>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({ tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm } });

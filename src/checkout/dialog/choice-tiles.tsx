import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { Tile } from '../../ui/kit/controls/tile';
import { useMovedRowsShield } from '../../ui/kit/double-tap-shield';
import { Stack } from '../../ui/kit/layout/stack';
import { PosText } from '../../ui/kit/text/pos-text';
import { spacing } from '../../ui/kit/theme';

export interface Choice<Id extends string> {
  id: Id;
  label: string;
  /** Why it can't be chosen. */
  offReason: string | null;
  onLongPress?: () => void;
}

export interface ChoiceTilesProps<Id extends string> {
  choices: readonly Choice<Id>[];
  value: Id;
  onChoose(id: Id): void;
  /** The tile whose reason was asked for: the steps show one at a time. */
  explained: string | null;
  onExplain(id: string | null): void;
  style?: StyleProp<ViewStyle>;
}

/** A choice of one among few. A tile that is off tells why when it is tapped, and takes it back at the next tap. */
export function ChoiceTiles<Id extends string>({
  choices,
  value,
  onChoose,
  explained,
  onExplain,
  style,
}: ChoiceTilesProps<Id>) {
  const shieldOf = useMovedRowsShield(choices.map(({ id }) => id));
  const reason = choices.find(({ id }) => id === explained)?.offReason;
  return (
    <Stack>
      <View style={[styles.tiles, style]}>
        {choices.map(({ id, label, offReason, onLongPress }) => (
          <Tile
            key={id}
            selected={id === value}
            disabledReason={offReason}
            onDisabledPress={() => onExplain(id === explained ? null : id)}
            onPress={() => onChoose(id)}
            onLongPress={onLongPress}
            style={[styles.tile, shieldOf(id)]}
          >
            <PosText weight="medium" tone={offReason === null ? 'default' : 'muted'} style={styles.label}>
              {label}
            </PosText>
          </Tile>
        ))}
      </View>
      {reason && (
        <PosText variant="caption" accessibilityLiveRegion="polite">
          {reason}
        </PosText>
      )}
    </Stack>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  tile: { flexGrow: 1, minWidth: 120 },
  label: { textAlign: 'center' },
});

import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatCents } from '../../../domain/money/cents';
import { Tile } from '../../../ui/kit/controls/tile';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';

export interface ChoiceTileProps {
  name: string;
  priceCents: number;
  chosen: boolean;
  disabledReason?: string;
  /** Takes the whole width, with what changes the choice beside the name. */
  narrow: boolean;
  onPress(): void;
  children?: ReactNode;
}

export function ChoiceTile({ name, priceCents, chosen, disabledReason, narrow, onPress, children }: ChoiceTileProps) {
  return (
    <Tile
      tone={chosen ? 'primary' : 'neutral'}
      selected={chosen}
      disabledReason={disabledReason}
      onPress={onPress}
      style={narrow ? undefined : styles.tile}
    >
      <View style={narrow ? styles.row : styles.column}>
        <View style={narrow ? styles.beside : styles.column}>
          <PosText weight={chosen ? 'medium' : 'regular'} numberOfLines={1}>
            {name}
          </PosText>
          <OptionPrice cents={priceCents} />
        </View>
        {children}
      </View>
    </Tile>
  );
}

/** Says nothing of what is free. */
export const OptionPrice = ({ cents }: { cents: number }) =>
  cents === 0 ? null : (
    <PosText variant="caption" tone="muted">
      {formatCents(cents)}
    </PosText>
  );

const styles = StyleSheet.create({
  /** Three side by side, and the last ones as wide as those above. */
  tile: { flexBasis: '31%', flexGrow: 1, maxWidth: '32.5%' },
  column: { alignItems: 'center', maxWidth: '100%' },
  row: { flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch' },
  beside: { flex: 1, paddingLeft: spacing.sm },
});

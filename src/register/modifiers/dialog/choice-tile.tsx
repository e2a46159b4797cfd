import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatCents } from '../../../domain/money/cents';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { Tile } from '../../../ui/kit/controls/tile';
import type { IconName } from '../../../ui/kit/text/icon-glyphs';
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
          {priceCents !== 0 && (
            <PosText variant="caption" tone="muted">
              {formatCents(priceCents)}
            </PosText>
          )}
        </View>
        {children}
      </View>
    </Tile>
  );
}

interface StepButtonProps {
  label: string;
  icon: IconName;
  disabledReason?: string;
  onPress(): void;
}

export function StepButton({ icon, ...button }: StepButtonProps) {
  return <PosButton {...button} icon={icon} variant="text" color={icon === 'trash-2' ? 'error' : 'neutral'} />;
}

export function StepCount({ children }: { children: ReactNode }) {
  return (
    <PosText weight="bold" style={styles.count}>
      {children}
    </PosText>
  );
}

const styles = StyleSheet.create({
  /** Three side by side, and the last ones as wide as those above. */
  tile: { flexBasis: '31%', flexGrow: 1, maxWidth: '32.5%' },
  column: { alignItems: 'center', maxWidth: '100%' },
  row: { flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch' },
  beside: { flex: 1, paddingLeft: spacing.sm },
  count: { minWidth: 20, textAlign: 'center', fontVariant: ['tabular-nums'] },
});

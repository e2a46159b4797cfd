import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { Row } from '../layout/row';
import { DETAIL_ACTION_DP, MIN_TARGET_DP } from '../sizes';
import { PosIcon } from '../text/pos-icon';
import { PosText } from '../text/pos-text';
import { colors, spacing } from '../theme';
import { Tile } from './tile';

const ROWS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
  ['backspace', '0', '00'],
] as const;

export type DigitKey = (typeof ROWS)[number][number];

type PosDigitPadProps = {
  onKey: (key: DigitKey) => void;
  compact?: boolean;
  /** In place of "00". */
  corner?: ReactNode;
  style?: StyleProp<ViewStyle>;
};

export function PosDigitPad({ onKey, compact = false, corner, style }: PosDigitPadProps) {
  return (
    <View style={[styles.pad, style]}>
      {ROWS.map((row) => (
        <Row key={row[0]}>
          {row.map((key) =>
            key === '00' && corner ? (
              <View key={key} style={styles.corner}>
                {corner}
              </View>
            ) : (
              <Tile
                key={key}
                accessibilityLabel={key === 'backspace' ? 'Cancella' : key}
                onPress={() => onKey(key)}
                style={[styles.key, compact && styles.compact]}
              >
                {key === 'backspace' ? (
                  <PosIcon name="delete" size="title" />
                ) : (
                  <PosText variant="title" weight="medium">
                    {key}
                  </PosText>
                )}
              </Tile>
            ),
          )}
        </Row>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  pad: { gap: spacing.sm },
  // Without padding a key is as wide as the corner under it.
  key: {
    flex: 1,
    minHeight: DETAIL_ACTION_DP,
    paddingHorizontal: 0,
    backgroundColor: colors.surfaceSoft,
    borderWidth: 0,
  },
  compact: { minHeight: MIN_TARGET_DP },
  corner: { flex: 1 },
});

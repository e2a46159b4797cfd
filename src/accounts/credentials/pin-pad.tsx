import { StyleSheet, View } from 'react-native';
import { Tile } from '../../ui/kit/controls/tile';
import { MIN_TARGET_DP, PIN_DOT_DP, PIN_KEY_DP, PIN_PAD_WIDTH_DP } from '../../ui/kit/sizes';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, fontSize, line, radius, spacing, stroke } from '../../ui/kit/theme';

const ROWS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
  [null, '0', 'backspace'],
] as const;

export type PinKey = NonNullable<(typeof ROWS)[number][number]>;

export interface PinPadProps {
  onKey: (key: PinKey) => void;
  /** As wide as its parent. */
  stretch?: boolean;
  /** For a window that is no higher than a few keys. */
  low?: boolean;
}

export function PinPad({ onKey, stretch = false, low = false }: PinPadProps) {
  return (
    <View style={[styles.pad, stretch && styles.stretched, low && styles.low]}>
      {ROWS.map((row) => (
        <View key={row[1]} style={styles.row}>
          {row.map((key) =>
            key ? <Key key={key} {...{ pinKey: key, low, onKey }} /> : <View key="none" style={styles.place} />,
          )}
        </View>
      ))}
    </View>
  );
}

function Key({ pinKey, low, onKey }: Pick<PinPadProps, 'low' | 'onKey'> & { pinKey: PinKey }) {
  const isDigit = pinKey !== 'backspace';
  return (
    <Tile
      variant="soft"
      accessibilityLabel={isDigit ? pinKey : 'Cancella'}
      onPress={() => onKey(pinKey)}
      style={[styles.place, low && styles.lowKey, !isDigit && styles.plain]}
    >
      {isDigit ? (
        <PosText weight="medium" style={styles.digit}>
          {pinKey}
        </PosText>
      ) : (
        <PosIcon name="delete" size="lockTitle" />
      )}
    </Tile>
  );
}

/** How much of a PIN has been typed. */
export function PinDots({ length, filled }: { length: number; filled: number }) {
  return (
    <View role="img" accessible aria-label={`${filled} cifre su ${length} inserite`} style={styles.dots}>
      {Array.from({ length }, (_, index) => (
        <View key={index} style={[styles.dot, index < filled && styles.filled]} />
      ))}
    </View>
  );
}

const KEY_GAP_DP = 10;
const LOW_PAD_WIDTH_DP = 240;

const styles = StyleSheet.create({
  pad: { width: PIN_PAD_WIDTH_DP, gap: KEY_GAP_DP },
  stretched: { width: '100%' },
  low: { width: LOW_PAD_WIDTH_DP, gap: spacing.xs },
  row: { flexDirection: 'row', gap: KEY_GAP_DP },
  // Without a padding or a border, or the empty place would be narrower than a key.
  place: { flex: 1, height: PIN_KEY_DP, padding: 0, borderWidth: 0 },
  lowKey: { height: MIN_TARGET_DP },
  plain: { backgroundColor: 'transparent' },
  digit: { fontSize: fontSize.lockTitle, lineHeight: line(fontSize.lockTitle) },
  dots: { flexDirection: 'row', gap: spacing.md },
  dot: {
    width: PIN_DOT_DP,
    height: PIN_DOT_DP,
    borderRadius: radius.full,
    borderWidth: stroke.thick,
    borderColor: colors.settled,
  },
  filled: { borderColor: colors.ink, backgroundColor: colors.ink },
});

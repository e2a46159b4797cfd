import { memo, useEffect, useLayoutEffect, useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { PosPressable } from '../../ui/kit/controls/pos-pressable';
import { SecondDrawing } from '../../ui/kit/second-drawing';
import { MIN_TARGET_DP } from '../../ui/kit/sizes';
import { PosIcon } from '../../ui/kit/text/pos-icon';
import { PosText } from '../../ui/kit/text/pos-text';
import { colors, shape, spacing } from '../../ui/kit/theme';
import { useTill } from '../../ui/navigation/till';
import { KeypadModel, type KeypadHost, type KeypadMessage } from './keypad-model';

interface KeypadProps extends Omit<KeypadHost, 'db'> {
  /** Another text whenever the order was read with a change: what can be confirmed depends on it. */
  orderRevision: string;
  /** Takes all the height there is. */
  fill?: boolean;
  /** Its windows stand over the register: one of the keypad's own would go when the device is turned. */
  onExplain(title: string, body: string, isFailure: boolean): void;
}

const TITLES: Record<KeypadMessage['kind'], string> = {
  failed: 'Non è riuscito',
  blocked: 'Non ancora',
  done: 'Fatto',
};

export function Keypad({ fill = false, onExplain, ...register }: KeypadProps) {
  const host = { ...register, db: useTill().db };
  const say = (message: KeypadMessage | null) =>
    message && onExplain(TITLES[message.kind], message.text, message.kind === 'failed');
  const [model] = useState(() => new KeypadModel(host, say));
  useLayoutEffect(() => model.follow(host));
  useEffect(() => host.selection.subscribe(model.tell), [host.selection, model]);
  return <Keys {...{ model, fill }} onClear={host.onClear} isTyping={host.mode !== null} />;
}

const DIGIT_ROWS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
];

interface KeysProps {
  model: KeypadModel;
  fill: boolean;
  isTyping: boolean;
  onClear(): void;
}

/** The keys don't show what is typed, so nothing that is typed draws them again. */
const Keys = memo(function Keys({ model, fill, isTyping, onClear }: KeysProps) {
  const digit = (key: string) => (
    <Key key={key} label={key} onPress={() => model.type(key)}>
      <PosText variant="title" weight="medium">
        {key}
      </PosText>
    </Key>
  );
  return (
    // It takes the taps that fall between the keys: the page behind them would let go of the selected lines.
    <PosPressable accessible={false} pressedVeil={false} style={[styles.keys, fill && styles.fill]}>
      {DIGIT_ROWS.map((row) => (
        <View key={row[0]} style={styles.row}>
          <SecondDrawing>{row.map(digit)}</SecondDrawing>
        </View>
      ))}
      <View style={styles.row}>
        <SecondDrawing>
          <Key
            label={isTyping ? 'Cancella una cifra' : 'Cancella le righe scelte'}
            onPress={model.erase}
            onLongPress={onClear}
          >
            <PosIcon name="delete" size="title" />
          </Key>
          {['0', '00'].map(digit)}
        </SecondDrawing>
      </View>
    </PosPressable>
  );
});

interface KeyProps {
  label: string;
  onPress(): void;
  onLongPress?: () => void;
  children: ReactNode;
}

const Key = ({ label, onPress, onLongPress, children }: KeyProps) => (
  <PosPressable
    accessibilityRole="button"
    accessibilityLabel={label}
    hitSlop={spacing.xs}
    onPress={onPress}
    onLongPress={onLongPress}
    style={styles.key}
  >
    {children}
  </PosPressable>
);

const styles = StyleSheet.create({
  keys: { gap: spacing.sm },
  fill: { flex: 1 },
  // In a low place the keys get lower, too, or the last of them would be cut.
  row: { flexGrow: 1, flexShrink: 1, flexBasis: MIN_TARGET_DP, flexDirection: 'row', gap: spacing.sm },
  key: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: shape.tile,
    backgroundColor: colors.surfaceSoft,
  },
});

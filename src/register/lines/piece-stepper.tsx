import { StyleSheet } from 'react-native';
import { PosIconButton } from '../../ui/kit/controls/pos-icon-button';
import { PosText } from '../../ui/kit/text/pos-text';

interface PieceStepperProps {
  name: string;
  quantity: number;
  onStep(by: 1 | -1): void;
}

/** One piece of a line more, or one less: the last one takes the line with it. */
export function PieceStepper({ name, quantity, onStep }: PieceStepperProps) {
  const isLast = quantity === 1;
  return (
    <>
      <PosIconButton
        label={isLast ? `Togli ${name}` : 'Un pezzo in meno'}
        icon={isLast ? 'trash-2' : 'minus'}
        tone={isLast ? 'danger' : 'default'}
        onPress={() => onStep(-1)}
      />
      <PosText weight="bold" style={styles.quantity}>
        {quantity}
      </PosText>
      <PosIconButton label="Un pezzo in più" icon="plus" tone="default" onPress={() => onStep(1)} />
    </>
  );
}

const styles = StyleSheet.create({
  quantity: { minWidth: 20, textAlign: 'center', fontVariant: ['tabular-nums'] },
});

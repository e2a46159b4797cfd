import { StyleSheet, View } from 'react-native';
import { PosButton } from '../../../ui/kit/controls/pos-button';
import { PosText } from '../../../ui/kit/text/pos-text';
import { spacing } from '../../../ui/kit/theme';
import { PieceStepper } from '../../lines/piece-stepper';
import type { ModifierSession } from '../modifier-session';
import type { LineControls } from '../modifier-target';

interface LineHeadProps {
  session: ModifierSession;
  quantity: number;
  controls: LineControls | null;
}

/** Whose modifiers these are, and how many of the dish. */
export function LineHead({ session, quantity, controls }: LineHeadProps) {
  const { lineName } = session.target;
  return (
    <View style={styles.head}>
      <PosText weight="medium" numberOfLines={2} style={styles.name}>
        {quantity > 1 ? `${lineName} · tutte e ${quantity}` : lineName}
      </PosText>
      {controls?.canStep && (
        <View style={styles.stepper}>
          <PieceStepper name={lineName} quantity={quantity} onStep={controls.onStep} />
          {controls.canSplit && (
            <PosButton
              label="Separa una"
              leadingIcon="split"
              variant="outlined"
              color="neutral"
              onPress={() => controls.onSplit(session.get())}
            />
          )}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: spacing.md },
  name: { flexGrow: 1, flexShrink: 1 },
  stepper: { flexDirection: 'row', alignItems: 'center' },
});
